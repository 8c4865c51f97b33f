import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import { iconTable } from './iconTable'
import lightIcons from './lightIcons.json'

const light = iconTable(lightIcons)
const dark = iconTable(lightIcons, 'white')

/** The pictures of the theme in effect. Read them where they are drawn. */
export const getThemeAssets = () => (GLOBAL.ThemeType === ThemeType.DARK_THEME ? dark : light)
