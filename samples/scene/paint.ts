/*
 * Draws paint orders on a canvas in a browser and answers the pictures as WebP tiles, together
 * with their index. `takeOrders` runs once in the page, turns the lines into paths in metres and
 * leaves them on `globalThis`; `paint` then runs for each tile and picks the orders that touch it.
 * Both have to run in the same page and in this order. As functions sent to the page they cannot
 * use this module's constants, so the tile's side is handed over and the scale stands in both.
 */
import { chromium } from '@playwright/test'
import type { Bounds, Position } from '@/engine/geometry/types'
import { findBrowser } from '../../journeys/run/browser.mjs'

/** One stroke of the brush. Lines are in degrees, widths in metres. */
export interface PaintOrder {
  lines: Position[][]
  fill?: string
  stroke?: string
  /**
   * Goes with every `stroke`: a canvas ignores an undefined width and would keep that of the order
   * before.
   */
  width?: number
  dash?: number[]
  /** Furrows across the shape. */
  hatch?: { angle: number; gap: number; color: string }
  /** How far the shape's shadow reaches to the north-east. */
  shadow?: number
}

export interface Tiles {
  bounds: Bounds
  /** Levels of a pyramid whose first has two tiles for the whole earth. */
  from: number
  /**
   * The last level, itself painted too.
   */
  to: number
}

const side = 1024

/** Paints the tiles of a map cache, with the index that says where they lie. Answers its files by name. */
export async function paintTiles(
  orders: PaintOrder[],
  { bounds, from, to }: Tiles,
): Promise<Map<string, Uint8Array>> {
  const files = new Map<string, Uint8Array>()
  files.set('tilemapresource.xml', new TextEncoder().encode(indexOf({ bounds, from, to })))
  const browser = await chromium.launch({ executablePath: findBrowser() })
  try {
    const page = await browser.newPage()
    await page.evaluate(takeOrders, orders)
    for (let level = from; level <= to; level++) {
      // Degrees along one side of a tile: 180 at level 0, 2.8125 at level 6.
      const size = 180 / 2 ** level
      // Columns count from 180° west and rows from the south pole. The loops start with the tile
      // that holds the lower bound: at level 6, 10° east gives 190 / 2.8125, so column 67, which
      // begins at 8.4375°. They end before a tile that would begin at or beyond the upper bound.
      for (let x = Math.floor((bounds.left + 180) / size); x * size - 180 < bounds.right; x++)
        for (let y = Math.floor((bounds.bottom + 90) / size); y * size - 90 < bounds.top; y++) {
          const picture = await page.evaluate(paint, {
            left: x * size - 180,
            bottom: y * size - 90,
            size,
            side,
          })
          // The page hands its picture over as base64 text, which is turned back into bytes here.
          files.set(`${level}/${x}/${y}.webp`, Buffer.from(picture, 'base64'))
        }
    }
  } finally {
    await browser.close()
  }
  return files
}

function indexOf({ bounds: { left, right, bottom, top }, from, to }: Tiles): string {
  const levels = Array.from({ length: to - from + 1 }, (_, n) => from + n)
  return `<?xml version="1.0" encoding="utf-8"?>
<TileMap version="1.0.0" tilemapservice="http://tms.osgeo.org/1.0.0">
  <Title>Tovela</Title>
  <Abstract></Abstract>
  <SRS>EPSG:4326</SRS>
  <BoundingBox minx="${left}" miny="${bottom}" maxx="${right}" maxy="${top}"/>
  <Origin x="-180" y="-90"/>
  <TileFormat width="${side}" height="${side}" mime-type="image/webp" extension="webp"/>
  <TileSets profile="geodetic">
${levels.map((level) => `    <TileSet href="${level}" units-per-pixel="${180 / 2 ** level / side}" order="${level}"/>`).join('\n')}
  </TileSets>
</TileMap>
`
}

type Kept = { orders?: { order: PaintOrder; path: Path2D; box: number[] }[]; grain?: HTMLCanvasElement }

/** Runs in the browser, so it knows nothing but what it is given. Metres count from 10° E, 50° N. */
function takeOrders(orders: PaintOrder[]): void {
  const kept = globalThis as Kept
  // Metres in a degree of longitude and of latitude. `paint` has the same pair, and both have to
  // agree, or paths and tiles drift apart.
  const [wide, high] = [71_696, 111_229]
  kept.orders = orders.map((order) => {
    const path = new Path2D()
    // Starts inside out, so that the first point sets it; an order without points touches no tile.
    const box = [Infinity, Infinity, -Infinity, -Infinity]
    // Leaves room for the stroke and for a shadow of up to 30 m; `groundOrders` stops at 26. A
    // longer one could be cut off at the edge of a tile.
    const reach = 30 + (order.width ?? 0)
    const lines = order.lines.map((line) =>
      line.map(([x, y]) => [(x! - 10) * wide, (y! - 50) * high] as const),
    )
    for (const line of lines) {
      for (const [n, [x, y]] of line.entries()) {
        box[0] = Math.min(box[0]!, x - reach)
        box[1] = Math.min(box[1]!, y - reach)
        box[2] = Math.max(box[2]!, x + reach)
        box[3] = Math.max(box[3]!, y + reach)
        const next = line[n + 1]
        if (!order.shadow) {
          if (n) path.lineTo(x, y)
          else path.moveTo(x, y)
        }
        if (!order.shadow || !next) continue
        // Each wall throws a shadow of its own; all go round the same way, so that they melt into one.
        const [east, north] = [order.shadow * 0.6, order.shadow * 0.8]
        const corners = [[x, y], next, [next[0] + east, next[1] + north], [x + east, y + north]] as const
        // Positive when the corners run anticlockwise. A wall from (0, 0) to (10, 0) with a shadow
        // of 10 m gives 10 * 8 - 0 * 6 = 80 and keeps its order; the wall back gives -80 and is
        // reversed. With opposite turns, overlaps would cancel out under the nonzero rule and
        // leave holes.
        const turn = (next[0] - x) * north - (next[1] - y) * east
        const [first, ...others] = turn > 0 ? corners : corners.toReversed()
        path.moveTo(...(first as [number, number]))
        for (const corner of others) path.lineTo(...(corner as [number, number]))
        path.closePath()
      }
    }
    return { order, path, box }
  })
  const grain = document.createElement('canvas')
  grain.width = grain.height = 256
  const context = grain.getContext('2d')!
  const image = context.createImageData(256, 256)
  // A fixed seed gives the same grain at each run. The products stay far below 2^53, so they are
  // exact.
  let seed = 7
  for (let n = 0; n < image.data.length; n += 4) {
    seed = (seed * 48_271) % 2_147_483_647
    image.data.fill(seed % 256, n, n + 3)
    image.data[n + 3] = 255
  }
  context.putImageData(image, 0, 0)
  kept.grain = grain
}

async function paint({
  left,
  bottom,
  size,
  side,
}: {
  left: number
  bottom: number
  size: number
  side: number
}) {
  const { orders, grain } = globalThis as unknown as Required<Kept>
  const [wide, high] = [71_696, 111_229]
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  const context = canvas.getContext('2d')!
  context.fillStyle = '#9fb070'
  context.fillRect(0, 0, side, side)
  const [x0, y0] = [(left - 10) * wide, (bottom - 50) * high]
  // Pixels to a metre. The two differ, because a tile is square in degrees and not in metres.
  const [across, up] = [side / size / wide, side / size / high]
  const view = [x0, y0, x0 + size * wide, y0 + size * high] as const
  // From here on drawing is in metres with north up: `y0` falls on the bottom row of the canvas,
  // the tile's northern edge on row 0. Widths, dashes and gaps are therefore metres as well.
  context.setTransform(across, 0, 0, -up, -x0 * across, side + y0 * up)
  context.lineJoin = 'round'
  const shown = orders.filter(
    ({ box }) => box[0]! < view[2] && box[2]! > view[0] && box[1]! < view[3] && box[3]! > view[1],
  )
  for (const { order, path, box } of shown) {
    if (order.fill) {
      context.fillStyle = order.fill
      context.fill(path, 'evenodd')
    }
    if (order.shadow) {
      context.fillStyle = '#1c2a3a55'
      context.fill(path, 'nonzero')
    }
    if (order.stroke) {
      context.strokeStyle = order.stroke
      context.lineWidth = order.width!
      // Round ends would reach into the gaps of a dashed line and close them. The dash is set anew
      // for each stroke, as the canvas would keep the last one.
      context.lineCap = order.dash ? 'butt' : 'round'
      context.setLineDash(order.dash ?? [])
      context.stroke(path)
    }
    // Furrows are left out where a metre is a quarter of a pixel or less, so they appear from
    // level 12 on.
    if (order.hatch && across > 0.25) {
      const { angle, gap, color } = order.hatch
      const middle = [(box[0]! + box[2]!) / 2, (box[1]! + box[3]!) / 2] as const
      // Half the diagonal of the box, so the stripes cover the shape at whatever angle they lie.
      // The clip cuts off the rest, and `restore` lifts it for the next order.
      const far = Math.hypot(box[2]! - box[0]!, box[3]! - box[1]!) / 2
      context.save()
      context.clip(path, 'evenodd')
      context.translate(...middle)
      context.rotate(angle)
      context.fillStyle = color
      for (let y = -far; y < far; y += gap) context.fillRect(-far, y, far * 2, gap / 2)
      context.restore()
    }
  }
  // Grass, gravel and leaves: nothing outdoors is of one colour.
  context.globalCompositeOperation = 'soft-light'
  for (const [metres, strength] of [
    [0.7, 0.15],
    [9, 0.2],
    [60, 0.16],
  ] as const) {
    // Skips grain finer than half a pixel: at level 11 the 0.7 m grain falls away and the 9 m
    // grain stays.
    if (metres * across < 0.5) continue
    const pattern = context.createPattern(grain, 'repeat')!
    // The pattern lies in the same metres as the paths and not in the tile's pixels, so it runs on
    // across the edges of tiles.
    pattern.setTransform(new DOMMatrix().scale(metres))
    context.globalAlpha = strength
    context.fillStyle = pattern
    context.fillRect(view[0], view[1], view[2] - view[0], view[3] - view[1])
  }
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/webp', 0.55))
  const bytes = new Uint8Array(await blob!.arrayBuffer())
  // `btoa` takes one character for each byte. They are made one by one, since a whole picture may
  // be too many arguments for a single call.
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}
