import type { LanguagePack } from '@/language'

type Title = keyof LanguagePack['Map_Main_Menu']

/** A number of the legend's look, changed with the slider over the map. */
export interface LegendNumber {
  title: Title
  number: 'column' | 'widthPercent' | 'heightPercent' | 'fontPercent' | 'imagePercent'
  range: readonly [number, number]
  unit?: string
}

const ofMap = { range: [20, 100], unit: '%' } as const
const ofFullSize = { range: [10, 100], unit: '%' } as const

/** What can be changed about the legend, in the order of the menu. */
export const legendMenu: readonly (LegendNumber | { title: Title; tool: string })[] = [
  { title: 'LEGEND_COLOR', tool: 'LEGEND' },
  { title: 'LEGEND_COLUMN', number: 'column', range: [1, 4] },
  { title: 'LEGEND_WIDTH', number: 'widthPercent', ...ofMap },
  { title: 'LEGEND_HEIGHT', number: 'heightPercent', ...ofMap },
  { title: 'LEGEND_FONT', number: 'fontPercent', ...ofFullSize },
  { title: 'LEGEND_ICON', number: 'imagePercent', ...ofFullSize },
  { title: 'LEGEND_POSITION', tool: 'LEGEND_POSITION' },
]

/** The corners in which the legend can stand. */
export const corners: readonly { title: Title; value: string }[] = [
  { title: 'TOP_LEFT', value: 'topLeft' },
  { title: 'TOP_RIGHT', value: 'topRight' },
  { title: 'LEFT_BOTTOM', value: 'leftBottom' },
  { title: 'RIGHT_BOTTOM', value: 'rightBottom' },
]
