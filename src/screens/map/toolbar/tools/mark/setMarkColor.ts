/*
 * Finds the engine call that belongs to a colour bar and gives it the colour with the mark's layer
 * path and id.
 */
import { OMap, type SelectedObject } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'

/**
 * The border of a region goes through the same call as a line. A bar without an entry changes
 * nothing.
 */
const setters: Record<string, typeof OMap.setTaggingLineColor> = {
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_POINT_COLOR_SET]: OMap.setTaggingMarkerColor,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_LINE_COLOR_SET]: OMap.setTaggingLineColor,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_REGION_BORDERCOLOR_SET]: OMap.setTaggingLineColor,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_REGION_FORECOLOR_SET]: OMap.setTaggingFillForeColor,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_TEXT_COLOR_SET]: OMap.setTaggingTextColor,
}

/** Gives a mark the colour that was chosen on a bar; "NULL" takes it away. */
export const setMarkColor = (bar: string, color: string, { layerInfo, id }: SelectedObject) =>
  setters[bar]?.(color, layerInfo.path, id)
