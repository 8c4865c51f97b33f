/*
 * Looks up a method's title through `words()` at each call; `satisfies` rejects a table that lacks
 * a method.
 */
import { words } from '@/language'
import type { Method } from './ways'

const titles = {
  gpsPoint: 'COLLECTION_POINTS_BY_GPS',
  gpsPath: 'COLLECTION_LINE_BY_GPS',
  pointDraw: 'COLLECTION_POINT_DRAW',
  freeDraw: 'COLLECTION_FREE_DRAW',
} as const satisfies Record<Method, string>

export const methodTitle = (method: Method): string => words().Map_Main_Menu[titles[method]]
