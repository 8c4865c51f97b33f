import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import type { MapDocument } from '../document/types'
import type { Bounds } from '../geometry/types'
import { createDrawnMap } from './DrawnMap'
import { drawCanvases } from './drawCanvases'
import { resolutionAt, scaleAt } from './projection'

/** The longer side of the picture, and the least of the shorter one, in layout units. */
const longest = 1024
const shortest = 512
/** What lies at the very edge is seen whole. */
const margin = 0.04
/** A single point has no size: so much of its surroundings is shown. */
const nearScale = 5000

export interface WholeMap {
  picture: Blob
  /** What the picture shows, in map units. */
  bounds: Bounds
}

/** Draws all of a map beside the one on the screen. Its datasources are open. */
export async function drawWhole(
  map: MapDocument,
  { left, bottom, right, top }: Bounds,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
): Promise<WholeMap> {
  const [across, up] = [right - left, top - bottom]
  const shape = Math.min(longest / shortest, Math.max(shortest / longest, across / up || 1))
  const width = Math.round(shape > 1 ? longest : longest * shape)
  const height = Math.round(shape > 1 ? longest / shape : longest)
  const room = 1 - 2 * margin
  const pixel = Math.max(across / width, up / height) / room || resolutionAt(nearScale, map.crs)

  const host = document.createElement('div')
  host.inert = true
  Object.assign(host.style, {
    position: 'fixed',
    left: `${-2 * longest}px`,
    top: '0',
    width: `${width}px`,
    height: `${height}px`,
  })
  document.body.append(host)
  const drawn = createDrawnMap(host, data, pathOf)
  try {
    const center = [(left + right) / 2, (bottom + top) / 2]
    drawn.show({ ...map, view: { center, scale: scaleAt(pixel, map.crs), angle: 0, slant: 0 } })
    await drawn.drawn()
    const ratio = Math.min(window.devicePixelRatio || 1, 2)
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: width * ratio, height: height * ratio })
    const context = canvas.getContext('2d')!
    context.fillStyle = host.style.backgroundColor
    context.fillRect(0, 0, canvas.width, canvas.height)
    drawCanvases(context, host, new DOMMatrix().scale(ratio))
    const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
    if (!picture) throw new Error('The picture could not be made')
    return { picture, bounds: drawn.bounds() }
  } finally {
    drawn.end()
    host.remove()
  }
}
