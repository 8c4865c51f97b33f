/*
 * Describes the pop-up's buttons as data and builds them on request. A table maps each kind of
 * pop-up to its categories, and each category to a type and an ordered list of operation names.
 * Those names look up the stable key, the translated title and the picture, while the caller
 * supplies what a press does. The type given to a category is passed along with each of its
 * operations, so one name can act differently in two categories. A second table links drawing
 * modes to map actions.
 */
import { getThemeAssets, getToolAssets, type Picture } from '@/assets'
import { Action, DatasetType } from '@/bridge/EngineBridge'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import type { Category, Operation, Press } from '@/older/components/Dataset/PopBtnSectionList'

/** A category that says what it is for: the kind of layer that it edits, or a kind of analysis. */
export interface TypedCategory extends Category {
  /**
   * A dataset type for editing, a constant for analysis. Groups such as NETWORK and MEASURE leave
   * it undefined, and findCurrentData never matches those.
   */
  type?: number | string
}

/** By these keys owners know the operations, whatever the user's language. */
export const operations = {
  SUBMIT: '提交',
  ATTRIBUTE: '属性',
  DELETE: '删除',
  UNDO: '撤销',
  REDO: '重做',
  MOVE: '移动',
  EDIT_NODE: '编辑节点',
  DELETE_NODE: '删除节点',
  ADD_NODE: '添加节点',
  ERASE_REGION: '擦除面',
  SPLIT_REGION: '切割面',
  MERGE: '合并面',
  DRAWREGION_ERASE_REGION: '手绘擦除',
  DRAWREGION_HOLLOW_REGION: '手绘岛洞',
  FILL_HOLLOW_REGION: '填充岛洞',
  PATCH_HOLLOW_REGION: '补充岛洞',
  SETTING: '设置',
  ANALYSIS: '分析',
  CLEAR: '清除',
  ROUTANALYSIS: '路径分析',
  CONNETCTED: '连通分析',
  TRAVEL: '商旅分析',
  TRACK: '追踪分析',
  DISTANCECALCULATE: '距离量算',
  ACREAGECALCULATE: '面积量算',
  CENTER: '添加配送中心',
  TARGET: '添加目的地',
  TRACE_UP: '上游追踪',
  TRACE_DOWN: '下游追踪',
} as const
/**
 * Derived from the object above, so a new operation won't compile until titlesOf and pictures both
 * know it. Nothing forces an entry in `offered`, without which no category shows it.
 */
export type OperationKey = keyof typeof operations

/**
 * Kept apart from the operations so that OperationKey leaves these names out: a category needs a
 * title but no picture.
 */
const categories = {
  EDIT_POINTS: '点编辑',
  EDIT_LINES: '线编辑',
  EDIT_REGIONS: '面编辑',
  BUFFER: '缓冲区分析',
  OVERLAY: '叠加分析',
  NETWORK: '网络分析',
  MEASURE: '量算',
} as const
/**
 * On a name that occurs in both, the category's key would win the spread, so the names have to
 * stay distinct.
 */
const keys = { ...operations, ...categories }
type Named = keyof typeof keys

/** What users read on them. */
function titlesOf(): Record<Named, string> {
  // Read on each call rather than once for the module, so that titles come from the words in force
  // when the buttons are built.
  const { Analyst_Modules, Workspace_Tools, Map_Main_Menu, Map_Label, Analyst_Labels, Profile, Prompt } =
    words()
  return {
    SUBMIT: Map_Main_Menu.COLLECTION_SUBMIT,
    ATTRIBUTE: Map_Label.ATTRIBUTE,
    DELETE: Prompt.DELETE,
    UNDO: Map_Main_Menu.COLLECTION_UNDO,
    REDO: Workspace_Tools.REDO,
    MOVE: Map_Main_Menu.MOVE,
    EDIT_NODE: Map_Main_Menu.EDIT_NODES,
    DELETE_NODE: Map_Main_Menu.EDIT_DELETE_NODES,
    ADD_NODE: Map_Main_Menu.EDIT_ADD_NODES,
    ERASE_REGION: Workspace_Tools.ERASE_REGION,
    SPLIT_REGION: Workspace_Tools.SPLIT_REGION,
    MERGE: Workspace_Tools.MERGE_REGIONS,
    DRAWREGION_ERASE_REGION: Map_Main_Menu.FREE_DRAW_ERASE,
    DRAWREGION_HOLLOW_REGION: Map_Main_Menu.EDIT_DRAW_HOLLOW,
    FILL_HOLLOW_REGION: Map_Main_Menu.EDIT_FILL_HOLLOW,
    PATCH_HOLLOW_REGION: Workspace_Tools.PATCH_HOLLOW,
    SETTING: Profile.SETTINGS,
    ANALYSIS: Analyst_Labels.ANALYST,
    CLEAR: Analyst_Labels.CLEAR,
    ROUTANALYSIS: Map_Main_Menu.TOOLS_PATH_ANALYSIS,
    CONNETCTED: Workspace_Tools.CONNECTIVITY,
    TRAVEL: Workspace_Tools.DELIVERY,
    TRACK: Workspace_Tools.TRACING,
    DISTANCECALCULATE: Map_Main_Menu.TOOLS_DISTANCE_MEASUREMENT,
    ACREAGECALCULATE: Map_Main_Menu.TOOLS_AREA_MEASUREMENT,
    CENTER: Workspace_Tools.ADD_CENTER,
    TARGET: Workspace_Tools.ADD_DESTINATION,
    TRACE_UP: Workspace_Tools.TRACE_UP,
    TRACE_DOWN: Workspace_Tools.TRACE_DOWN,
    EDIT_POINTS: Workspace_Tools.EDIT_POINTS,
    EDIT_LINES: Workspace_Tools.EDIT_LINES,
    EDIT_REGIONS: Workspace_Tools.EDIT_REGIONS,
    BUFFER: Analyst_Modules.BUFFER_ANALYST_SINGLE,
    OVERLAY: Analyst_Modules.OVERLAY_ANALYSIS,
    NETWORK: Workspace_Tools.NETWORK_ANALYSIS,
    MEASURE: Workspace_Tools.MEASURE,
  }
}

/** Done at once: the button doesn't stay pressed. */
const flashes: readonly string[] = [
  ...['SUBMIT', 'ATTRIBUTE', 'DELETE', 'UNDO', 'REDO', 'ANALYSIS', 'CLEAR', 'TRACE_UP', 'TRACE_DOWN'],
]

/**
 * The assets are fetched on each call, as the titles are. The return type makes a missing picture
 * a type error.
 */
function pictures(): Record<OperationKey, Picture> {
  const { edit, collection, tools, buttons } = getToolAssets()
  const { analyst } = getThemeAssets()
  return {
    ...{ SUBMIT: collection.submit, ATTRIBUTE: buttons.attribute, DELETE: edit.remove, CLEAR: buttons.clear },
    ...{ UNDO: edit.undo, REDO: edit.redo, MOVE: edit.move },
    ...{ EDIT_NODE: edit.editNodes, DELETE_NODE: edit.deleteNodes, ADD_NODE: edit.addNodes },
    ...{ ERASE_REGION: edit.erase, SPLIT_REGION: edit.split, MERGE: edit.unite },
    ...{ DRAWREGION_ERASE_REGION: edit.drawErase, DRAWREGION_HOLLOW_REGION: edit.drawHole },
    ...{ FILL_HOLLOW_REGION: edit.fillHole, PATCH_HOLLOW_REGION: edit.patchHole },
    ...{ SETTING: buttons.style, ANALYSIS: analyst.analysis_analyst },
    ...{ ROUTANALYSIS: analyst.analysis_shortestpath, CONNETCTED: analyst.analysis_connectivity },
    ...{ TRAVEL: analyst.analysis_traveling, TRACK: analyst.analysis_tracing },
    ...{ DISTANCECALCULATE: tools.length, ACREAGECALCULATE: tools.area },
    ...{ CENTER: analyst.analysis_startpoint, TARGET: analyst.analysis_endpoint },
    ...{ TRACE_UP: collection.undo, TRACE_DOWN: collection.redo },
  }
}

/**
 * Shared by lines and regions. The order here is the order of the buttons, because categoriesOf
 * maps the list as it stands.
 */
const nodes: OperationKey[] = ['MOVE', 'DELETE', 'UNDO', 'REDO', 'EDIT_NODE', 'DELETE_NODE', 'ADD_NODE']
const holes: OperationKey[] = ['DRAWREGION_ERASE_REGION', 'DRAWREGION_HOLLOW_REGION', 'FILL_HOLLOW_REGION']
/**
 * Used by four categories, BUFFER and OVERLAY as well as two of the network kinds, so a key added
 * here appears in each of them.
 */
const buffer: OperationKey[] = ['SETTING', 'ANALYSIS', 'CLEAR']

/** What each kind of pop-up offers: names, kinds, operations. */
const offered: Record<string, [name: Named, type: TypedCategory['type'], operations: OperationKey[]][]> = {
  [Const.DATA_EDIT]: [
    ['EDIT_POINTS', DatasetType.POINT, ['SUBMIT', 'ATTRIBUTE', 'DELETE', 'UNDO', 'MOVE']],
    ['EDIT_LINES', DatasetType.LINE, ['SUBMIT', 'ATTRIBUTE', ...nodes]],
    [
      'EDIT_REGIONS',
      DatasetType.REGION,
      [
        ...(['SUBMIT', 'ATTRIBUTE', ...nodes, 'ERASE_REGION', 'SPLIT_REGION', 'MERGE'] as const),
        ...holes,
        'PATCH_HOLLOW_REGION',
      ],
    ],
  ],
  [Const.ANALYST]: [
    ['BUFFER', Const.BUFFER, buffer],
    ['OVERLAY', Const.OVERLAY, buffer],
    ['NETWORK', undefined, ['ROUTANALYSIS', 'CONNETCTED', 'TRAVEL', 'TRACK']],
  ],
  [Const.TOOLS]: [['MEASURE', undefined, ['DISTANCECALCULATE', 'ACREAGECALCULATE', 'CLEAR']]],
  network: [
    ['ROUTANALYSIS', Const.NETWORK_ROUTE, buffer],
    ['CONNETCTED', Const.NETWORK_FACILITY, buffer],
    ['TRAVEL', Const.NETWORK_TSP, ['SETTING', 'CENTER', 'TARGET', 'ANALYSIS', 'CLEAR']],
    ['TRACK', Const.NETWORK_TRACKING, ['SETTING', 'TRACE_UP', 'TRACE_DOWN', 'CLEAR']],
  ],
}

/** Each operation runs what `actionOf` says, and each category `choose`. */
export function categoriesOf(
  popType: string,
  actionOf: (key: OperationKey, type: TypedCategory['type']) => Operation['action'],
  choose: (press: Press, type: TypedCategory['type']) => unknown,
): TypedCategory[] {
  // Built once per call and shared by the operations below, instead of once per button.
  const images = pictures()
  const titles = titlesOf()
  // For 'UNDO' this gives the key '撤销', the title COLLECTION_UNDO, the picture edit.undo and the
  // mode 'flash'. 'MOVE' isn't among the flashes, so its mode is undefined and the button can stay
  // pressed.
  const operationOf = (key: OperationKey, type: TypedCategory['type']): Operation => ({
    ...{ key: keys[key], title: titles[key], image: images[key], action: actionOf(key, type) },
    selectMode: flashes.includes(key) ? 'flash' : undefined,
  })
  // An unknown kind of pop-up gives an empty list rather than an error. The type is captured per
  // row, which lets CLEAR under BUFFER run something other than CLEAR under OVERLAY.
  return (offered[popType] ?? []).map(([name, type, offers]) => ({
    ...{ key: keys[name], title: titles[name], type, action: (press: Press) => choose(press, type) },
    operations: offers.map((each) => operationOf(each, type)),
  }))
}

/** What fingers do on the map while an operation is the active one, and whether it needs an object that can be edited. */
export const drawings = {
  addNode: [Action.VERTEXADD, true],
  editNode: [Action.VERTEXEDIT, true],
  deleteNode: [Action.VERTEXDELETE, true],
  createPolyline: [Action.CREATEPOLYLINE, true],
  createPolygon: [Action.CREATEPOLYGON, true],
  move: [Action.MOVE_GEOMETRY, false],
  splitRegion: [Action.SPLIT_BY_LINE, false],
  merge: [Action.UNION_REGION, false],
  eraseRegion: [Action.ERASE_REGION, false],
  drawRegionEraseRegion: [Action.DRAWREGION_ERASE_REGION, false],
  drawHollowRegion: [Action.DRAW_HOLLOW_REGION, false],
  drawRegionHollowRegion: [Action.DRAWREGION_HOLLOW_REGION, false],
  fillHollowRegion: [Action.FILL_HOLLOW_REGION, false],
  patchHollowRegion: [Action.PATCH_HOLLOW_REGION, true],
} as const
/**
 * popListMembers makes one member for each of these names, so renaming a key above also renames a
 * function that owners call.
 */
export type Drawing = keyof typeof drawings
