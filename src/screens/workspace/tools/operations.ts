/*
 * Describes the pop-up menus for editing, analysing and measuring as tables, and turns them into
 * categories with buttons. A menu's name picks its rows in `offered`; each row names operations by
 * key, and the key finds title, picture and press behaviour. What a press does comes from the
 * caller, through the two functions given to categoriesOf. A separate table pairs drawing
 * operations with the map action that fingers then perform.
 */
import { getThemeAssets, getToolAssets, type Picture } from '@/assets'
import { Action, DatasetType } from '@/bridge/EngineBridge'
import type { Category, Operation, Press } from '@/components/Dataset/PopBtnSectionList'
import { Const } from '@/constants/Const'

/** A category that says what it is for: the kind of layer that it edits, or a kind of analysis. */
export interface TypedCategory extends Category {
  /**
   * Undefined where a category has no kind of its own, as with 网络分析 and 量算. Both callbacks of
   * categoriesOf then receive undefined.
   */
  type?: number | string
}

/**
 * These keys are the source of OperationKey. A key added here must also get a picture below, or
 * the code doesn't compile.
 */
const titles = {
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
 * The tables below can therefore name only operations that have a title.
 */
export type OperationKey = keyof typeof titles

/** Done at once: the button doesn't stay pressed. */
const flashes: readonly string[] = [
  ...['SUBMIT', 'ATTRIBUTE', 'DELETE', 'UNDO', 'REDO', 'ANALYSIS', 'CLEAR', 'TRACE_UP', 'TRACE_DOWN'],
]

/**
 * A function and not a constant, so the assets are asked for anew whenever a menu is built. The
 * return type demands a picture for every key, however the entries are grouped.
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
 * Shared by the editing of lines and of areas. Their order here is the order of the operations in
 * the menu: 线编辑 gets SUBMIT and ATTRIBUTE and then these seven, nine in all.
 */
const nodes: OperationKey[] = ['MOVE', 'DELETE', 'UNDO', 'REDO', 'EDIT_NODE', 'DELETE_NODE', 'ADD_NODE']
/**
 * Used for areas alone, which end up with 16 operations: 2 general ones, 7 for nodes, 3 for
 * erasing, splitting and merging, these 3, and PATCH_HOLLOW_REGION.
 */
const holes: OperationKey[] = ['DRAWREGION_ERASE_REGION', 'DRAWREGION_HOLLOW_REGION', 'FILL_HOLLOW_REGION']
/**
 * Serves overlay, route and connectivity analysis as well as buffers, so a change here reaches all
 * four categories.
 */
const buffer: OperationKey[] = ['SETTING', 'ANALYSIS', 'CLEAR']

/** What each kind of pop-up offers: titles, kinds, operations. */
const offered: Record<string, [key: string, type: TypedCategory['type'], operations: OperationKey[]][]> = {
  [Const.DATA_EDIT]: [
    ['点编辑', DatasetType.POINT, ['SUBMIT', 'ATTRIBUTE', 'DELETE', 'UNDO', 'MOVE']],
    ['线编辑', DatasetType.LINE, ['SUBMIT', 'ATTRIBUTE', ...nodes]],
    [
      '面编辑',
      DatasetType.REGION,
      [
        ...(['SUBMIT', 'ATTRIBUTE', ...nodes, 'ERASE_REGION', 'SPLIT_REGION', 'MERGE'] as const),
        ...holes,
        'PATCH_HOLLOW_REGION',
      ],
    ],
  ],
  [Const.ANALYST]: [
    ['缓冲区分析', Const.BUFFER, buffer],
    ['叠加分析', Const.OVERLAY, buffer],
    ['网络分析', undefined, ['ROUTANALYSIS', 'CONNETCTED', 'TRAVEL', 'TRACK']],
  ],
  [Const.TOOLS]: [['量算', undefined, ['DISTANCECALCULATE', 'ACREAGECALCULATE', 'CLEAR']]],
  network: [
    ['路径分析', Const.NETWORK_ROUTE, buffer],
    ['连通分析', Const.NETWORK_FACILITY, buffer],
    ['商旅分析', Const.NETWORK_TSP, ['SETTING', 'CENTER', 'TARGET', 'ANALYSIS', 'CLEAR']],
    ['追踪分析', Const.NETWORK_TRACKING, ['SETTING', 'TRACE_UP', 'TRACE_DOWN', 'CLEAR']],
  ],
}

/** Each operation runs what `actionOf` says, and each category `choose`. */
export function categoriesOf(
  popType: string,
  actionOf: (key: OperationKey, type: TypedCategory['type']) => Operation['action'],
  choose: (press: Press, type: TypedCategory['type']) => unknown,
): TypedCategory[] {
  // Fetched once for each call and shared by all operations of the menu.
  const images = pictures()
  // The category's type goes along with the key because one key occurs in several categories:
  // ANALYSIS under Const.BUFFER and under Const.OVERLAY must be told apart by actionOf. That
  // function is called while the menu is built, and what it returns runs on a press.
  const operationOf = (key: OperationKey, type: TypedCategory['type']): Operation => ({
    ...{ key: titles[key], title: titles[key], image: images[key], action: actionOf(key, type) },
    selectMode: flashes.includes(key) ? 'flash' : undefined,
  })
  // An unknown popType gives an empty list and no error. For 'network' four categories come out,
  // and the one of Const.NETWORK_TSP has five operations, of which ANALYSIS and CLEAR flash while
  // SETTING, CENTER and TARGET have no select mode.
  return (offered[popType] ?? []).map(([key, type, keys]) => ({
    ...{ key, type, action: (press: Press) => choose(press, type) },
    operations: keys.map((each) => operationOf(each, type)),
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
 * Follows the table, so code that looks up a drawing by this type finds an entry with both its
 * action and its flag.
 */
export type Drawing = keyof typeof drawings
