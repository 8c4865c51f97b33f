export { getPublicAssets } from './getPublicAssets'
export { getThemeAssets } from './getThemeAssets'
export type { Picture } from './picture'
