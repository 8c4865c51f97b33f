/*
 * Runs in the browser and gives the benchmark three functions: one fills a dataset with points or
 * regions, one paints it plain and themed, one reads a field and divides it into classes. `fill`
 * has to come first, since the others look its dataset up by name in the same datasource. All
 * coordinates lie in a square of 1000 units, which the camera shows at one unit a pixel.
 */
import { engine } from '../src/bridge/engine'
import { DatasetType } from '../src/engine/codes/DatasetType'
import { FieldType } from '../src/engine/codes/FieldType'
import { RangeMode } from '../src/engine/codes/RangeMode'
import { plainField } from '../src/engine/data/plainField'
import type { DatasetRef, ViewBlock } from '../src/engine/data/types'
import { defaultStyle } from '../src/engine/document/defaultStyle'
import { webMercator } from '../src/engine/geometry/crs'
import type { Geometry } from '../src/engine/geometry/types'
import { colorSchemes } from '../src/engine/theme/colorSchemes'
import { rangeClassesOf } from '../src/engine/theme/makeClasses'
import type { ObjectTheme } from '../src/engine/theme/types'
import { canvasPainter } from '../src/engine/view/paint/canvasPainter'
import type { Picture } from '../src/engine/view/paint/picture'

const path = '/Themes.pqb'
const extent = 1000
const look = {
  tone: { mode: 0, fixed: {} },
  ...{ overlap: true, fixedMarkers: true, fixedTexts: true, readable: true, clip: null },
} as const

/** The same dice on every run. */
let seed = 1
/**
 * The seed must never be 0, or it would stay 0. The product stays below 3.7e13, which a double
 * holds exactly, so the row of numbers is the same on every machine.
 */
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

const point = (): Geometry => ({ type: 'Point', coordinates: [random() * extent, random() * extent] })

/**
 * Each region sits in its own cell of a grid and reaches 0.35 to 0.47 of the cell from its centre,
 * so neighbours never touch. With 100 across, a cell is 10 wide, and place 205 has its centre at
 * (55, 25).
 */
function region(place: number, across: number): Geometry {
  const size = extent / across
  const [x, y] = [((place % across) + 0.5) * size, (Math.floor(place / across) + 0.5) * size]
  const ring = Array.from({ length: 40 }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / 40
    const reach = size * (0.35 + 0.12 * random())
    return [x + reach * Math.cos(angle), y + reach * Math.sin(angle)]
  })
  return { type: 'Polygon', coordinates: [[...ring, ring[0]!]] }
}

async function timed(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

const page = {
  /** Datasets with a field of numbers that are spread unevenly. */
  async fill(name: string, kind: 'points' | 'regions', count: number) {
    const { data } = await engine()
    // A second dataset finds the datasource already made, and that failure must not stop the
    // filling.
    await data.createDatasource(path).catch(() => {})
    await data.openDatasource(path)
    const type = kind === 'points' ? DatasetType.POINT : DatasetType.REGION
    const fields = [plainField('POP', FieldType.DOUBLE)]
    await data.createDataset(path, { name, type, crs: webMercator, fields })
    // 130,000 objects go in as 50,000, 50,000 and 30,000, so that they are never all built at
    // once.
    for (let from = 0; from < count; from += 50_000) {
      // `place` starts from 0 in each batch, hence from + place for the cell. The cube crowds the
      // values at the low end: half of them fall below 12,500 of 100,000.
      const features = Array.from({ length: Math.min(50_000, count - from) }, (_, place) => ({
        geometry: kind === 'points' ? point() : region(from + place, Math.ceil(Math.sqrt(count))),
        values: { POP: random() ** 3 * 1e5 },
      }))
      await data.append({ path, dataset: name }, features)
    }
  },

  /** Milliseconds to paint the same objects in one look and in eleven classes. */
  async paint(name: string): Promise<{ plain: number; themed: number }> {
    const { data } = await engine()
    const ref: DatasetRef = { path, dataset: name }
    const bounds = { left: 0, bottom: 0, right: extent, top: extent }
    const query = { bounds, crs: webMercator, pixel: 1e-6, fields: ['POP'] }
    // Read once and outside the timing, so that both looks paint the same block and only the
    // painting differs.
    const block: ViewBlock = await data.view(ref, query)
    const classes = rangeClassesOf(
      block.values.POP!.numbers,
      RangeMode.QUANTILE,
      11,
      colorSchemes.range.FF_Blues,
    )
    const theme: ObjectTheme = { kind: 'range', field: 'POP', classes }
    const painter = canvasPainter()
    // The layer below refers to the block by this key, so it has to be kept before the first
    // paint.
    await painter.keep('block', { kind: 'vector', block })
    const camera = { center: [extent / 2, extent / 2], resolution: 1, rotation: 0, width: 1000, height: 1000 }
    // Without an argument the theme is undefined and the layer is painted in its plain style.
    const draw = (shown?: ObjectTheme) =>
      timed(async () => {
        const style = defaultStyle(0)
        const layer = { kind: 'vector', block: 'block', style, theme: shown, opacity: 1, hidden: [] } as const
        const picture = { camera, crs: webMercator, ratio: 1, look, layers: [layer] } as unknown as Picture
        const bitmap = await painter.paint(picture)
        // Only who reads a picture makes the browser really draw it.
        const context = new OffscreenCanvas(1000, 1000).getContext('2d', { willReadFrequently: true })!
        context.drawImage(bitmap, 0, 0)
        context.getImageData(0, 0, 1, 1)
        bitmap.close()
      })
    const [plain, themed]: [number[], number[]] = [[], []]
    // The looks take turns, so that a slow spell of the machine meets both.
    for (let turn = 0; turn < 25; turn++) {
      plain.push(await draw())
      themed.push(await draw(theme))
    }
    // Whatever else the machine does only adds to it.
    return { plain: Math.min(...plain), themed: Math.min(...themed) }
  },

  /** Milliseconds to read the values of a field for the first time, and to read and divide them by each method. */
  async classes(name: string): Promise<{ read: number; divide: number[] }> {
    const { data } = await engine()
    const ref = { path, dataset: name }
    let numbers = new Float64Array()
    // `timed` gives back only the duration, so the values leave through the variable outside. The
    // loop below then finds them in memory and measures the dividing alone.
    const read = await timed(async () => {
      numbers = (await data.column(ref, 'POP')).numbers as typeof numbers
    })
    const divide: number[] = []
    for (const mode of [0, 1, 2, 3, 4] as const)
      divide.push(await timed(() => rangeClassesOf(numbers, mode, 11, colorSchemes.range.FF_Blues)))
    return { read, divide }
  },
}

export type ClassesPage = typeof page
;(window as unknown as { page: ClassesPage }).page = page
