/*
 * Maps a toolbar code to the name of the tool module that serves it. The lookup walks one ordered
 * table from the top and returns the first row whose whole codes or fragments fit. Narrow rows
 * therefore stand above broad ones that would also match: MAP_TOOL_ATTRIBUTE_ before MAP_TOOL, and
 * the listed MAP3D_ codes before the MAP3D_ fragment.
 */
import { ConstToolType } from '@/constants/ConstToolType'
import type { ToolCode } from './FunctionModule'
import type { ToolName } from './registry'

/**
 * What the type lets callers see of a row. The object they get is the table's own row, so changing
 * it would change later lookups.
 */
export interface Route {
  module: ToolName
  /** The tool is made for the code that was asked for. */
  withType?: boolean
}

interface Row extends Route {
  /**
   * Whole codes, compared with regard to upper and lower case.
   */
  equals?: readonly string[]
  /**
   * Fragments that may stand anywhere in the code, not just at its start: LEGEND fits wherever it
   * occurs, unless a row above has claimed that code.
   */
  contains?: readonly string[]
}

/** Which tool serves which codes. The first row that fits decides, so the order counts. */
const rows: readonly Row[] = [
  { module: 'addModule', equals: ['ADD_SYMBOL_PATH', 'ADD_SYMBOL_SYMBOLS'] },
  {
    module: 'collectionModule',
    equals: ['MAP_SYMBOL', 'MAP_COLLECTION_POINT', 'MAP_COLLECTION_LINE', 'MAP_COLLECTION_REGION'],
  },
  { module: 'startModule', equals: ['MAP_START'] },
  { module: 'start3DModule', equals: ['MAP_3D_START'] },
  {
    module: 'styleModule',
    equals: [
      'MAP_STYLE',
      'GRID_STYLE',
      'LINECOLOR_SET',
      'POINTCOLOR_SET',
      'TEXTCOLOR_SET',
      'REGIONBEFORECOLOR_SET',
      'REGIONBORDERCOLOR_SET',
      'REGIONAFTERCOLOR_SET',
      'TEXTFONT',
    ],
  },
  { module: 'relateModule', contains: ['MAP_TOOL_ATTRIBUTE_'] },
  { module: 'toolModule', contains: ['MAP_TOOL'] },
  { module: 'incrementModule', contains: ['MAP_INCREMENT_'] },
  { module: 'shareModule', equals: ['MAP_SHARE'] },
  { module: 'share3DModule', equals: ['MAP_SHARE_MAP3D'] },
  { module: 'themeModule', contains: ['MAP_THEME'] },
  { module: 'editModule', contains: ['MAP_EDIT_'] },
  { module: 'topoEditModule', contains: ['MAP_TOPO_'], withType: true },
  { module: 'analysisModule', contains: ['MAP_ANALYSIS', 'MAP_PROCESS'], withType: true },
  {
    module: 'plotModule',
    equals: [
      ConstToolType.PLOT_ANIMATION_START,
      ConstToolType.PLOT_ANIMATION_NODE_CREATE,
      ConstToolType.PLOT_ANIMATION_PLAY,
      ConstToolType.PLOT_ANIMATION_GO_OBJECT_LIST,
      ConstToolType.PLOT_ANIMATION_WAY,
      ConstToolType.PLOT_ANIMATION_XML_LIST,
    ],
  },
  {
    module: 'mark3DModule',
    equals: [
      'MAP3D_MARK',
      'MAP3D_SYMBOL_POINT',
      'MAP3D_SYMBOL_TEXT',
      'MAP3D_SYMBOL_POINTLINE',
      'MAP3D_SYMBOL_POINTSURFACE',
    ],
  },
  { module: 'fly3DModule', equals: ['MAP3D_TOOL_FLYLIST', 'MAP3D_TOOL_NEWFLY'] },
  { module: 'tool3DModule', contains: ['MAP3D_'] },
  { module: 'legendModule', contains: ['LEGEND'] },
  { module: 'aiModule', equals: ['MAP_AR_AI_ASSISTANT'] },
  { module: 'mapSettingModule', equals: ['MAP_BACKGROUND_COLOR', 'MAP_COLOR_MODE'] },
  { module: 'markModule', contains: ['MAP_MARKS'] },
  { module: 'themeColorPickerModule', equals: ['MAP_COLOR_PICKER'] },
  {
    module: 'layerVisibleScaleModule',
    equals: ['MAP_LAYER_VISIBLE_SCALE', 'MAP_LAYER_VISIBLE_USER_DEFINE'],
  },
  {
    module: 'layerSettingImageModule',
    equals: [
      'LAYER_SETTING_IMAGE_MENU',
      'LAYER_SETTING_IMAGE_STRETCH_TYPE',
      'LAYER_SETTING_IMAGE_DISPLAY_MODE',
    ],
  },
  { module: 'functionExample', equals: ['FunctionExample'] },
]

/** The tool behind a code. The collector's numbers belong to no tool. */
export function routeOf(type: ToolCode): Route | undefined {
  // A number has no includes method, so it must leave before the fragments are tried.
  if (typeof type !== 'string') return undefined
  // MAP3D_MARK meets the mark3DModule row by equality and never gets as far as tool3DModule; a
  // MAP3D_ code that is not listed ends there. A code that fits no row gives undefined.
  return rows.find(
    ({ equals, contains }) => equals?.includes(type) || contains?.some((part) => type.includes(part)),
  )
}
