import type { ViewBlock } from '../data/types'

/** Places, x and y in turn, as a block of single points, so that one painter draws symbols wherever they come from. */
export function symbolsAt(places: Float64Array): ViewBlock {
  const count = places.length / 2
  const steps = Uint32Array.from({ length: count + 1 }, (_, n) => n)
  return {
    ids: Float64Array.from({ length: count }, (_, n) => n),
    objects: steps,
    parts: steps,
    coordinates: places,
    shapes: new Uint8Array(count),
    values: {},
    thinned: false,
  }
}
