import { headerHeight } from '@/components/Container/headerHeight'
import { isAcross, type useDevice } from '@/components/useDevice'
import { GLOBAL } from '@/utils/GLOBAL'
import { functionsWidth } from './FunctionToolbar'
import { barWidth } from './MapToolbar'
import { toolbarHeight } from './useToolbarHeight'

/** The height of the bar that leads to the pages beside the map. */
const barHeight = 60

/** How much of a map that has the whole screen lies under an open tool. */
export function toolSides(device: ReturnType<typeof useDevice>) {
  const tool = toolbarHeight()
  return isAcross(device) ? { top: 0, right: tool, bottom: 0 } : { top: 0, right: 0, bottom: tool }
}

/**
 * How much of the map lies under its header, its bars and an open tool. A panel that dims the map doesn't count: what is
 * chosen from it comes into view as it closes.
 */
export function coveredSides(device: ReturnType<typeof useDevice>) {
  const tool = GLOBAL.toolBox?.isDimmed ? 0 : toolbarHeight()
  const top = headerHeight(device.orientation)
  // A tool takes the place of the functions.
  const functions = tool ? 0 : functionsWidth
  return isAcross(device)
    ? { top, right: Math.max(barWidth(), tool), bottom: functions }
    : { top, right: functions, bottom: Math.max(barHeight, tool) }
}
