import type { MapDocument } from '../../document/types'
import { transformer, wgs84 } from '../../geometry/crs'
import { isLocalPlane } from '../../geometry/localPlane'
import type { Line } from '../../geometry/types'

type Place = Pick<MapDocument, 'crs'>

/** Longitude and latitude of places on a map; on a plane of its own they stay what they are. */
export const toEarthWay = ({ crs }: Place, way: Line): Line => way.map(wayBetween(crs, wgs84))
export const fromEarthWay = ({ crs }: Place, way: Line): Line => way.map(wayBetween(wgs84, crs))

function wayBetween(from: Place['crs'], to: Place['crs']) {
  const way = isLocalPlane(from) || isLocalPlane(to) ? null : transformer(from, to)
  return (position: Line[number]) => way?.(position) ?? position
}
