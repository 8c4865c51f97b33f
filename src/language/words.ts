import { GLOBAL } from '@/utils/GLOBAL'
import { getLanguage } from './getLanguage'

/** The texts of the current language. Read them where they are drawn. */
export const words = () => getLanguage(GLOBAL.language)
