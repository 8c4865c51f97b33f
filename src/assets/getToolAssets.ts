import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import { iconTable } from './iconTable'
import toolIcons from './toolIcons.json'

const light = iconTable(toolIcons)
const dark = iconTable(toolIcons, 'white')

/** The pictures in the map's toolbar, tool by tool. A new one: name it in `toolIcons.json`, run `collectDrawings.mjs`. */
export const getToolAssets = () => (GLOBAL.ThemeType === ThemeType.DARK_THEME ? dark : light)
