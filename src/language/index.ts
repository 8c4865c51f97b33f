export { findText } from './findText'
export { getLanguage, type LanguageCode, loadLanguage } from './getLanguage'
export type { LanguagePack } from './LanguagePack'
export { words } from './words'
