import { isPlaced, projectionIn } from '../../../geometry/crs'
import type { CoordinateSystem } from '../../../geometry/types'

/** Ways of projecting, as MIF files number them, that have no place for a false easting and northing. */
const withoutOffsets = new Set([2, 4, 5, 10, 11, 12, 13, 14, 15, 16, 17, 26, 28, 29])
/** The datum that stands in the file where the library knows no number for the real one. */
const worldDatum = '104'

/**
 * What the library must hear besides, since the head that it wrote for a MIF file puts the objects elsewhere. It looks up
 * datums by name alone, and knows no name for some ways of projecting: such objects go out in longitude and latitude.
 */
export function placeOptions(head: string, crs: CoordinateSystem): string[] {
  if (!isPlaced(crs)) return []
  const { definition } = crs
  const { datum_params: shift, x0, y0 } = projectionIn(definition)
  const [, method, datum] = /^CoordSys Earth Projection (\d+), (\d+)/im.exec(head) ?? []
  const hasOffsets = Boolean(x0 || y0)
  if (!method || (hasOffsets && withoutOffsets.has(Number(method))))
    return ['-s_srs', definition, '-t_srs', 'EPSG:4326']
  return datum === worldDatum && shift?.some(Number) ? ['-a_srs', definition] : []
}
