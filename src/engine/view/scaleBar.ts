import type { MapDocument } from '../document/types'
import { transformer, wgs84 } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import type { Position } from '../geometry/types'
import type { DrawnMap } from './types'

export interface ScaleBar {
  /** 1/N of "1:N". */
  scale: number
  title: string
  /** Layout units. */
  width: number
}

/** Greatest length of the bar, in layout units. */
const room = 100

/** A round length as it measures in the middle of the screen, on the ellipsoid. */
export function scaleBar(view: Pick<DrawnMap, 'size' | 'toMap' | 'scale'>, { crs }: MapDocument): ScaleBar {
  const { width, height } = view.size()
  const way = transformer(crs, wgs84) ?? ((position: Position) => position)
  const ends = [-room / 2, room / 2].map((x) => way(view.toMap({ x: width / 2 + x, y: height / 2 })))
  const metres = lineLength(ends)
  if (!(metres > 0)) return { scale: 1 / view.scale(), title: '', width: 0 }
  const round = roundBelow(metres)
  const title =
    round >= 1000 ? `${round / 1000} km` : round >= 1 ? `${round} m` : `${Math.round(round * 100)} cm`
  return { scale: 1 / view.scale(), title, width: (room * round) / metres }
}

/** The greatest 1, 2 or 5 with noughts that is no more than the length. */
function roundBelow(length: number): number {
  const unit = 10 ** Math.floor(Math.log10(length))
  const digit = [5, 2, 1].find((each) => each * unit <= length * (1 + 1e-9)) ?? 1
  return digit * unit
}
