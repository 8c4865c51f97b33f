/*
 * Measures how fast a map of very many objects comes up and how true its picture is. `fill` writes
 * generated objects of one kind, and has to run before the rest can use that kind; `document`
 * makes a map with them as its only layer. `comeUp` times that map on the page, whereas `astray`
 * paints it off screen twice, once with all objects and once as the map gets them, and compares
 * the ink. Places come from a seeded generator, so the same calls in the same order give the same
 * data.
 */
import { engine } from '../../src/bridge/engine'
import type { ViewBlock } from '../../src/engine/data/types'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import type { Style } from '../../src/engine/document/style'
import { webMercator } from '../../src/engine/geometry/crs'
import type { Geometry, Position } from '../../src/engine/geometry/types'
import { perMillimetre } from '../../src/engine/symbols/paths'
import { backdrop } from '../../src/engine/theme/themedLayer'
import { boundsOf, type Camera } from '../../src/engine/view/camera'
import { canvasPainter } from '../../src/engine/view/paint/canvasPainter'
import { project } from '../../src/engine/view/paint/VectorPainting'
import { showMap } from './parts/showMap'

const extent = 100_000
/**
 * 316 by 316 cells make 99,856 places, nearly the 100,000 objects of a full dataset. The last 144
 * begin one more row, just beyond the extent.
 */
const across = 316
const size = extent / across
const pathOf = (kind: Kind) => `/Far ${kind}.pqb`

/** The same dice on every run. */
let seed = 1
/**
 * The products stay below 2^53, so they are exact, and the seed never reaches 0, as the modulus is
 * prime. The seed runs on between calls: filling the kinds in another order gives other places.
 */
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}
/**
 * Four draws less 2 lie between -2 and 2, mostly near 0. Times 5,000, that keeps objects within
 * 10,000 of their town along each axis.
 */
const spread = () => (random() + random() + random() + random() - 2) * 0.05 * extent

/** Places of towns, where objects lie close together. */
const towns = Array.from({ length: 40 }, () => [random() * extent, random() * extent])

/** The n-th object of each kind; 100,000 cover all the ground. */
const kinds = {
  'even points': () => point([random() * extent, random() * extent]),
  'clustered points': (n: number) => {
    // Goes round the towns in turn, so 100,000 points give each of the 40 towns 2,500.
    const [x, y] = towns[n % towns.length]
    return point([x + spread(), y + spread()])
  },
  /** From crossing to crossing, every other one to the north. */
  streets: (n: number) => {
    // An even n runs east from its corner and an odd one north, each exactly one cell long, so
    // that ends meet at the crossings.
    const [x, y] = cornerOf(n)
    return line([[x, y], n % 2 ? [x, y + size] : [x + size, y]])
  },
  'winding roads': () => {
    const way = [[random() * extent, random() * extent]]
    let turn = random() * 7
    for (let step = 0; step < 40; step++) {
      // The heading changes by at most half a radian a step, which bends the road without sharp
      // corners. 40 steps of 60 make each road 2,400 long.
      turn += random() - 0.5
      const [x, y] = way[way.length - 1]
      way.push([x + 60 * Math.cos(turn), y + 60 * Math.sin(turn)])
    }
    return line(way)
  },
  // As wide as a cell, so neighbours share their borders.
  parcels: (n: number) => square(cornerOf(n), size),
  /** Four by four in a block, with streets between the blocks. */
  houses: (n: number) => {
    const place = [n % across, Math.floor(n / across)]
    // Moves houses together within their block: columns 0 to 3 start at 0, 0.8, 1.6 and 2.4 cells,
    // and column 4 at 4 again. With houses half a cell wide, that leaves gaps of 0.3 cells and
    // streets of 1.1.
    return square(
      place.map((at) => (at - 0.2 * (at % 4)) * size),
      size / 2,
    )
  },
}
export type Kind = keyof typeof kinds

const point = (coordinates: Position): Geometry => ({ type: 'Point', coordinates })
const line = (coordinates: Position[]): Geometry => ({ type: 'LineString', coordinates })
const square = ([x, y]: Position, width: number): Geometry => {
  const [right, top] = [x + width, y + width]
  const ring = [
    [x, y],
    [right, y],
    [right, top],
    [x, top],
    [x, y],
  ]
  return { type: 'Polygon', coordinates: [ring] }
}
/**
 * Counts row by row from the south-west: n = 317 is column 1 in row 1.
 */
const cornerOf = (n: number) => [(n % across) * size, Math.floor(n / across) * size]

/**
 * Regions one by one with a plain brush. The map's own draws thousands of borders without their corners, and edges count for too
 * little where many share a pixel: `ratio` makes pixels small.
 */
function drawApart(block: ViewBlock, camera: Camera, { fill, line }: Style, ratio: number): OffscreenCanvas {
  const canvas = new OffscreenCanvas(camera.width * ratio, camera.height * ratio)
  const context = canvas.getContext('2d')!
  const points = project(camera, block.coordinates)
  // Points and line widths stay in pixels of the camera; only the canvas is finer.
  context.scale(ratio, ratio)
  context.lineJoin = 'round'
  context.lineWidth = line.width * perMillimetre
  // `parts` holds where each ring starts and, as its last entry, where the last one ends, hence
  // one ring fewer than entries.
  for (let part = 0; part < block.parts.length - 1; part++) {
    context.beginPath()
    // Leaves out the ring's last position, which repeats the first. `closePath` draws that side
    // instead and gives the corner a proper join: a square with parts 0 and 5 uses points 0 to 3.
    for (let n = block.parts[part]; n < block.parts[part + 1] - 1; n++)
      context.lineTo(points[2 * n], points[2 * n + 1])
    context.closePath()
    // No colour is set, because the comparison reads only opacity.
    context.globalAlpha = fill.opacity
    context.fill()
    context.globalAlpha = line.opacity
    // A canvas ignores a line width of 0 and keeps the one before, so without this check borders
    // would appear where the style has none.
    if (line.width > 0) context.stroke()
  }
  return canvas
}

const farViews = {
  open: showMap,

  async fill(kind: Kind, count = 100_000) {
    const session = await engine()
    const path = pathOf(kind)
    await session.data.createDatasource(path)
    await session.openDatasource(kind, path)
    const type = kind.endsWith('points') ? 1 : /parcels|houses/.test(kind) ? 5 : 3
    await session.data.createDataset(path, { name: 'Objects', type, crs: webMercator })
    // Sends batches of 25,000, so 60,000 objects go as 25,000, 25,000 and 10,000. `from + place`
    // carries the numbering across batches, which the grid kinds rely on.
    for (let from = 0; from < count; from += 25_000) {
      const block = Array.from({ length: Math.min(25_000, count - from) }, (_, place) => ({
        geometry: kinds[kind](from + place),
        values: {},
      }))
      await session.data.append({ path, dataset: 'Objects' }, block)
    }
  },

  /** `isThemed` gives the layer the borders and fills of one with a theme. */
  async document(kind: Kind, scale: number, isThemed = false) {
    const { data } = await engine()
    const map = newMap('Far')
    const { datasets } = await data.datasource(pathOf(kind))
    const layer = newLayer(map, kind, datasets[0])
    if (layer.kind !== 'vector') throw new Error('All kinds are objects')
    return {
      ...map,
      view: { center: [extent / 2, extent / 2], scale, angle: 0, slant: 0 },
      datasources: [{ alias: kind, server: pathOf(kind), engineType: 219 }],
      layers: [isThemed ? { ...layer, style: backdrop(layer) } : layer],
    }
  },

  /** Milliseconds until the map can be seen. */
  async comeUp(kind: Kind, scale: number, isThemed = false): Promise<number> {
    const session = await engine()
    // Empties the map first, so that the time measured isn't shortened by what an earlier document
    // left on it.
    session.replace(null)
    const document = await farViews.document(kind, scale, isThemed)
    // The clock starts after the document has been built. From here on the session needs a view,
    // so the map must already be on the page.
    const start = performance.now()
    session.replace(document)
    await session.view!.drawn()
    await new Promise((next) => requestAnimationFrame(next))
    return performance.now() - start
  },

  /**
   * Shares of the ink of all objects: what the map hasn't of it, pixel by pixel, and what it has too much altogether. `line` is in
   * millimetres; without it, it is that of the look.
   */
  async astray(
    kind: Kind,
    scale: number,
    { ratio = 1, line, isThemed = false }: { ratio?: number; line?: number; isThemed?: boolean } = {},
  ): Promise<{ missing: number; surplus: number }> {
    const { data } = await engine()
    const map = await farViews.document(kind, scale, isThemed)
    const [{ style: own }] = map.layers
    const style = { ...own, line: { ...own.line, width: line ?? own.line.width } }
    // Metres of ground to a pixel: at 1 to 1,000,000 a millimetre of the map is 1,000 m, which is
    // then divided by the pixels in a millimetre.
    const resolution = scale / 1000 / perMillimetre
    const camera = {
      ...{ center: map.view.center, resolution, rotation: 0 },
      ...{ width: innerWidth, height: innerHeight },
    }
    const query = { bounds: boundsOf(camera), crs: webMercator, pixel: resolution, ratio }
    const width = (kind.endsWith('points') ? style.marker.size : style.line.width) * perMillimetre
    const look = {
      ...{ tone: { mode: 0 as const, fixed: {} }, overlap: false, readable: false, clip: null },
      ...{ fixedMarkers: true, fixedTexts: true },
    }
    const [across, down] = [camera.width * ratio, camera.height * ratio]
    const inkOf = (picture: CanvasImageSource) => {
      const context = new OffscreenCanvas(across, down).getContext('2d')!
      context.imageSmoothingQuality = 'medium'
      context.drawImage(picture, 0, 0, across, down)
      // Keeps every fourth byte, the opacity, so there is one number from 0 to 255 for each pixel.
      // Finer pictures have been scaled down to the common size by then.
      return context.getImageData(0, 0, across, down).data.filter((_, at) => at % 4 === 3)
    }
    const paint = async (block: ViewBlock) => {
      const painter = canvasPainter()
      await painter.keep('all', { kind: 'vector', block })
      const painted = { kind: 'vector' as const, block: 'all', style, opacity: 1, hidden: [] }
      return painter.paint({ camera, crs: webMercator, ratio, look, layers: [painted] })
    }
    const source = { path: pathOf(kind), dataset: 'Objects' }
    // The later entries win over those in `query`: nothing is thinned, and the pixel size is 0.
    const each = await data.view(source, { ...query, thinning: 'none', pixel: 0 })
    const all = inkOf(
      /parcels|houses/.test(kind) ? drawApart(each, camera, style, 4 * ratio) : await paint(each),
    )
    // The same query without those exceptions, plus the width of the ink in pixels.
    const shown = inkOf(await paint(await data.view(source, { ...query, width })))
    let [whole, missing, surplus] = [0, 0, 0]
    for (let at = 0; at < all.length; at++) {
      // `missing` adds up shortages alone, while in `surplus` they cancel excess elsewhere. With
      // 100 and 200 expected and 150 and 120 shown, 80 of 300 are missing and the surplus is -30
      // of 300.
      whole += all[at]
      missing += Math.max(0, all[at] - shown[at])
      surplus += shown[at] - all[at]
    }
    return { missing: missing / whole, surplus: surplus / whole }
  },
}

export type FarViewsPage = typeof farViews
;(window as unknown as { farViews: FarViewsPage }).farViews = farViews
