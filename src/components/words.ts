import { getLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

/** The texts of the current language. Read them where they are drawn. */
export const words = () => getLanguage(GLOBAL.language)
