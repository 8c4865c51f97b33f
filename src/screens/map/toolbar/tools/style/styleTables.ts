import { DatasetType } from '@/bridge/EngineBridge'
import type { ToolbarType } from '@/constants/ToolbarType'
import type { LanguagePack } from '@/language'

type Title = keyof LanguagePack['Map_Main_Menu']

/** A number of a layer's look, as the engine's operations "get…" and "set…" name it. */
type StyleNumber =
  | 'MarkerSize'
  | 'MarkerAngle'
  | 'MarkerAlpha'
  | 'LineWidth'
  | 'FillOpaqueRate'
  | 'TextSizeOfLayer'
  | 'TextAngleOfLayer'
  | 'GridOpaqueRate'
  | 'GridContrast'
  | 'GridBrightness'

/** Opens a panel of the toolbar. */
interface PanelEntry {
  title: Title
  tool: string
  container: ToolbarType
}

/** Opens the slider over the map. */
export interface SliderEntry {
  title: Title
  number: StyleNumber
  range: readonly [number, number]
  unit?: string
}

const percent = { range: [0, 100], unit: '%' } as const
const bothWays = { range: [-100, 100], unit: '%' } as const
const fullTurn = { range: [0, 360], unit: '°' } as const

const ofGrid: readonly SliderEntry[] = [
  { title: 'STYLE_TRANSPARENCY', number: 'GridOpaqueRate', ...percent },
  // Users know the contrast of a grid by this name.
  { title: 'STYLE_CONTRAST', number: 'GridContrast', ...bothWays },
  { title: 'STYLE_BRIGHTNESS', number: 'GridBrightness', ...bothWays },
]

/** What can be changed about a layer, by the type of its data, in the order of the menu. */
export const styleMenus: Partial<Record<string | number, readonly (PanelEntry | SliderEntry)[]>> = {
  [DatasetType.POINT]: [
    { title: 'THEME_MARKER_SYMBOL', tool: 'MAP_STYLE', container: 'symbol' },
    { title: 'STYLE_SYMBOL_SIZE', number: 'MarkerSize', range: [1, 100], unit: 'mm' },
    { title: 'STYLE_COLOR', tool: 'POINTCOLOR_SET', container: 'colorTable' },
    { title: 'STYLE_ROTATION', number: 'MarkerAngle', ...fullTurn },
    { title: 'STYLE_TRANSPARENCY', number: 'MarkerAlpha', ...percent },
  ],
  [DatasetType.LINE]: [
    { title: 'STYLE_SYMBOL', tool: 'MAP_STYLE', container: 'symbol' },
    { title: 'STYLE_LINE_WIDTH', number: 'LineWidth', range: [1, 20], unit: 'mm' },
    { title: 'STYLE_COLOR', tool: 'LINECOLOR_SET', container: 'colorTable' },
  ],
  [DatasetType.REGION]: [
    { title: 'STYLE_SYMBOL', tool: 'MAP_STYLE', container: 'symbol' },
    { title: 'STYLE_FOREGROUND', tool: 'REGIONBEFORECOLOR_SET', container: 'colorTable' },
    { title: 'STYLE_BORDER', tool: 'REGIONBORDERCOLOR_SET', container: 'colorTable' },
    { title: 'STYLE_BORDER_WIDTH', number: 'LineWidth', range: [1, 100], unit: 'mm' },
    { title: 'STYLE_TRANSPARENCY', number: 'FillOpaqueRate', ...percent },
  ],
  [DatasetType.TEXT]: [
    { title: 'STYLE_FONT', tool: 'TEXTFONT', container: 'table' },
    { title: 'STYLE_FONT_SIZE', number: 'TextSizeOfLayer', range: [1, 20] },
    { title: 'STYLE_ROTATION', number: 'TextAngleOfLayer', ...fullTurn },
    { title: 'STYLE_COLOR', tool: 'TEXTCOLOR_SET', container: 'colorTable' },
  ],
  [DatasetType.GRID]: ofGrid,
  [DatasetType.DEM]: ofGrid,
}
