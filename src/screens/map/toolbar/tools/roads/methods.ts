/*
 * Describes the ways to collect a road in one table, keyed by the code of their bar, from which
 * types, titles, pictures and finger actions are derived. A new way needs its entry here and a
 * text under the same code.
 */
import { getPublicAssets } from '@/assets'
import { Action } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import type { ToolCode } from '../../FunctionModule'

const { MAP_INCREMENT_GPS_POINT, MAP_INCREMENT_GPS_TRACK, MAP_INCREMENT_POINTLINE, MAP_INCREMENT_FREELINE } =
  ConstToolType

/** The ways to collect a road, by the code of their bar. One by hand has an action for fingers. */
const methods = {
  [MAP_INCREMENT_GPS_POINT]: { image: 'increment_add_point', button: 'btn_increment_gps_point' },
  [MAP_INCREMENT_GPS_TRACK]: { image: 'increment_gps_track', button: 'btn_increment_gps_track' },
  [MAP_INCREMENT_POINTLINE]: {
    image: 'increment_pointline',
    button: 'btn_increment_point_line',
    action: Action.CREATEPOLYLINE,
  },
  [MAP_INCREMENT_FREELINE]: {
    image: 'increment_freeline',
    button: 'btn_increment_freeline',
    action: Action.FREEDRAW,
  },
} as const

export type RoadMethod = keyof typeof methods
/**
 * `Object.keys` gives plain strings, hence the cast. The list of methods on the screen is built
 * from this array.
 */
export const roadMethods = Object.keys(methods) as RoadMethod[]
/**
 * Lets callers hand in the code of whatever bar is up. The test for undefined comes first because
 * `in` needs a real key.
 */
export const isRoadMethod = (type: ToolCode | undefined): type is RoadMethod =>
  type !== undefined && type in methods

/**
 * The code of the bar is also the key of its title among the menu texts.
 */
export const titleOf = (method: RoadMethod): string => words().Map_Main_Menu[method]
export const imageOf = (method: RoadMethod) => getPublicAssets().navigation[methods[method].image]
export const buttonOf = (method: RoadMethod) => getPublicAssets().navigation[methods[method].button]

/** What fingers do; nothing where the device's positions make the road. */
export function fingersFor(method: ToolCode | undefined): number | undefined {
  // MAP_INCREMENT_POINTLINE gives CREATEPOLYLINE, MAP_INCREMENT_GPS_TRACK gives undefined. Callers
  // compare with undefined instead of testing for truth, so an action numbered 0 would count as
  // well.
  const found = isRoadMethod(method) ? methods[method] : undefined
  return found && 'action' in found ? found.action : undefined
}
