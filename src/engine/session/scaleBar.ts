import { transformer, wgs84 } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import type { Session } from '../session'
import { resolutionAt } from '../view/projection'
import { mapPlace, openMap } from './place'

export interface ScaleBar {
  /** 1/N of "1:N". */
  scale: number
  title: string
  /** Layout units. */
  width: number
}

const longest = 100

/** The longest bar of a round length that fits, as true as the ground is in the middle of the map. */
export function scaleBar(session: Session): ScaleBar {
  const { crs } = openMap(session)
  const { center, scale } = mapPlace(session)
  const pixel = session.view?.pixel() ?? resolutionAt(scale, crs)
  const toGround = transformer(crs, wgs84) ?? ((position) => position)
  const half = (longest / 2) * pixel
  const ends = [-half, half].map((off) => toGround([center[0] + off, center[1]]))
  const reach = lineLength(ends)
  if (!(reach > 0)) return { scale: 1 / scale, title: '', width: 0 }
  const power = 10 ** Math.floor(Math.log10(reach))
  const metres = power * (reach >= 5 * power ? 5 : reach >= 2 * power ? 2 : 1)
  const title = metres >= 1000 ? `${metres / 1000} km` : `${Number(metres.toPrecision(1))} m`
  return { scale: 1 / scale, title, width: (metres / reach) * longest }
}
