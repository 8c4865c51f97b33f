/** Kinds of content that the map toolbar can show. */
export const ToolbarType = {
  list: 'list',
  selectableList: 'selectableList',
  table: 'table',
  scrollTable: 'scrollTable',
  tabs: 'tabs',
  symbol: 'symbol',
  colorTable: 'colorTable',
  horizontalTable: 'horizontalTable',
  createPlotAnimation: 'createPlotAnimation',
  animationNode: 'animationNode',
  picker: 'picker',
  multiPicker: 'multiPicker',
  colorPicker: 'colorPicker',
  typeNull: 'typeNull',
} as const

/**
 * The union of the values above, so a new entry joins it by itself. Type and object share one
 * name, and one import brings both.
 */
export type ToolbarType = (typeof ToolbarType)[keyof typeof ToolbarType]
