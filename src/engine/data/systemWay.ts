import { transformer } from '../geometry/crs'
import type { CoordinateSystem } from '../geometry/types'

/** The way between two systems; null where there is none to go. Data without a known system stay as they are. */
export const wayBetween = (from: CoordinateSystem, to: CoordinateSystem) =>
  from.definition && to.definition ? transformer(from, to) : null
