/**
 * Every shared component in its states: `npm run dev`, then /components.html. The address chooses the theme, the
 * language and a single section: `?theme=darkTheme&language=AR&section=Dialogs`.
 */
import { createRoot } from 'react-dom/client'
import { ThemeType } from '@/constants/ThemeType'
import { type LanguageCode, loadLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

const wanted = new URLSearchParams(location.search)
const language = (wanted.get('language') ?? 'EN') as LanguageCode
await loadLanguage(language)
GLOBAL.language = language
GLOBAL.ThemeType = wanted.get('theme') === ThemeType.DARK_THEME ? ThemeType.DARK_THEME : ThemeType.LIGHT_THEME

// The palette follows the theme of the moment in which it is first read.
const { ComponentPage } = await import('./ComponentPage')
const root = document.getElementById('root')
if (root) createRoot(root).render(<ComponentPage section={wanted.get('section')} />)
