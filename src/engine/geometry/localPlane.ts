import { isPlaced } from './crs'
import type { CoordinateSystem, Position } from './types'

const name = 'Local plane'

/** A plane for data whose place on the earth nobody knows. Lengths and areas near its middle are true. */
export const localPlane = ([x, y]: Position): CoordinateSystem => ({
  name,
  definition: `+proj=tmerc +lat_0=0 +lon_0=0 +k=1 +x_0=${x} +y_0=${y} +datum=WGS84 +units=m +no_defs`,
})

/** On such a plane a place has no longitude and latitude, whatever its definition says. */
export const isLocalPlane = (system: CoordinateSystem): boolean => system.name === name

/** Whether places in it have a longitude and latitude. */
export const isOnEarth = (system: CoordinateSystem): boolean => isPlaced(system) && !isLocalPlane(system)
