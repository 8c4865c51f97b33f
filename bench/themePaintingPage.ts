/*
 * Measures how fast a map of many points comes up under different themes, and how long single
 * graph forms take to paint. The methods hang on one object that is put on `window`. `open`
 * creates the datasource, `fill` adds a dataset to it and `comeUp` shows that dataset, so they
 * have to run in this order. `graphs` needs none of them: it feeds a painter of its own with
 * arrays made on the spot. `fill` and `graphs` draw from one sequence of random numbers, so what
 * each gets depends on the calls before it.
 */
import { showMap } from '../journeys/pages/parts/showMap'
import { engine } from '../src/bridge/engine'
import { FieldType } from '../src/engine/codes/FieldType'
import { plainField } from '../src/engine/data/plainField'
import { defaultStyle } from '../src/engine/document/defaultStyle'
import { newLayer } from '../src/engine/document/newLayer'
import { newMap } from '../src/engine/document/newMap'
import { webMercator } from '../src/engine/geometry/crs'
import { colorSchemes } from '../src/engine/theme/colorSchemes'
import { type GraphForm, graphForms, type ObjectTheme } from '../src/engine/theme/types'
import { canvasPainter } from '../src/engine/view/paint/canvasPainter'

const path = '/Themes.pqb'
const extent = 100_000

/** The same dice on every run. */
let seed = 1
/**
 * Each draw moves the shared seed on. It starts at 1 and the modulus is prime, so it never becomes
 * 0, and results lie strictly between 0 and 1. The first draw gives 16807 / 2147483647, about
 * 0.0000078. The product stays far below 2^53, so no digits are lost.
 */
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

const heat: ObjectTheme = {
  ...{ kind: 'heat', radius: 40, blur: 0.8, weight: 0.1 },
  scheme: colorSchemes.heatMap.ZA_Insights,
}
const label: ObjectTheme = {
  kind: 'label',
  label: { field: 'NAME', style: defaultStyle(0).text, back: 'none', backColor: null },
}
/**
 * These names are both the number fields that `fill` creates and the fields that `pies` reads, so
 * `pies` needs a dataset filled with `hasNumbers`.
 */
const counted = ['A', 'B', 'C', 'D']
const pies: ObjectTheme = {
  ...{ kind: 'graph', fields: counted, form: 'pie3d', growth: 'squareRoot', size: 8, greatest: 4 },
  scheme: colorSchemes.graph.CD_Concise,
}
/**
 * `plain` is undefined on purpose: spread over the new layer in `comeUp`, it leaves the layer
 * without a theme, for comparison.
 */
const themes = { plain: undefined, heat, label, pies }

const page = {
  async open() {
    await showMap()
    const { data, openDatasource } = await engine()
    await data.createDatasource(path)
    await openDatasource('Themes', path)
  },

  /** Named points, near each other here and there as houses are, with or without numbers. */
  async fill(dataset: string, count: number, hasNumbers = false) {
    const { data } = await engine()
    const numbers = hasNumbers ? counted : []
    const fields = [
      plainField('NAME', FieldType.TEXT),
      ...numbers.map((name) => plainField(name, FieldType.DOUBLE)),
    ]
    await data.createDataset(path, { name: dataset, type: 1, crs: webMercator, fields })
    for (let from = 0; from < count; from += 50_000) {
      // Blocks keep a large dataset from being built in memory at once; the last one is shorter. A
      // count of 120,000 gives 50,000, 50,000 and 20,000.
      const block = Array.from({ length: Math.min(50_000, count - from) }, (_, place) => {
        // The cube makes most offsets tiny, up to 5% of the extent at most. A share of 0.5 with a
        // draw of 0.5 lands at 100,000 * (0.5 + 0.05 * 0.125) = 50,625. Coordinates can therefore
        // reach just under 105,000.
        const coordinates = [random(), random()].map((share) => extent * (share + 0.05 * random() ** 3))
        const values = Object.fromEntries(numbers.map((name) => [name, random()]))
        // `place` starts again at 0 in each block, so `from` is added to keep names distinct.
        const NAME = `No ${from + place}`
        return { geometry: { type: 'Point' as const, coordinates }, values: { NAME, ...values } }
      })
      await data.append({ path, dataset }, block)
    }
  },

  /** Milliseconds until the map can be seen, and the longest in which the page answered nobody. */
  async comeUp(dataset: string, theme: keyof typeof themes): Promise<{ shown: number; frozen: number }> {
    const session = await engine()
    const map = newMap('Themes')
    const { datasets } = await session.data.datasource(path)
    const layer = newLayer(map, 'Themes', datasets.find(({ name }) => name === dataset)!)
    if (layer.kind !== 'vector') throw new Error('Points are objects')
    session.replace(null)
    let [last, frozen] = [performance.now(), 0]
    // A timer can't fire while the page is busy, so the gap between two beats shows how long it
    // was blocked. The interval itself is part of each gap, so even an idle page doesn't read 0.
    const heart = setInterval(() => {
      frozen = Math.max(frozen, performance.now() - last)
      last = performance.now()
    }, 4)
    const start = performance.now()
    session.replace({
      ...map,
      datasources: [{ alias: 'Themes', server: path, engineType: 219 }],
      layers: [{ ...layer, theme: themes[theme] }],
      view: { center: [extent / 2, extent / 2], scale: 500_000, angle: 0, slant: 0 },
    })
    await session.view!.drawn()
    const shown = performance.now() - start
    clearInterval(heart)
    return { shown, frozen }
  },

  /** Milliseconds for a thousand graphs, by form. */
  async graphs(): Promise<[form: GraphForm, taken: number][]> {
    const count = 1000
    const painter = canvasPainter()
    // Holds 0 to 1000, one entry more than there are points, so neighbouring entries differ by
    // one. The same array serves as objects and parts, and without its first entry as ids.
    const steps = Uint32Array.from({ length: count + 1 }, (_, n) => n)
    const numbers = () => ({ numbers: Float64Array.from({ length: count }, random) })
    await painter.keep('graphs', {
      kind: 'vector',
      block: {
        ids: Float64Array.from(steps.subarray(1)),
        objects: steps,
        parts: steps,
        coordinates: Float64Array.from({ length: 2 * count }, (_, n) => random() * (n % 2 ? 800 : 1280)),
        shapes: new Uint8Array(count),
        values: { A: numbers(), B: numbers(), C: numbers(), D: numbers() },
        thinned: false,
      },
    })
    const paint = async (form: GraphForm) => {
      const start = performance.now()
      const bitmap = await painter.paint({
        camera: { center: [640, 400], resolution: 1, rotation: 0, width: 1280, height: 800 },
        crs: webMercator,
        ratio: 2,
        look: {
          ...{ overlap: true, fixedMarkers: true, fixedTexts: true, readable: true, clip: null },
          tone: { mode: 0, fixed: {} },
        },
        layers: [
          {
            ...{ kind: 'vector', block: 'graphs', style: defaultStyle(0), opacity: 1, hidden: [] },
            theme: {
              ...{ kind: 'graph', fields: ['A', 'B', 'C', 'D'], form, growth: 'squareRoot', size: 8 },
              ...{ greatest: 4, scheme: colorSchemes.graph.CD_Concise },
            },
          },
        ],
      })
      // Canvases draw late: what was only noted down so far is drawn when somebody asks for a pixel.
      const looked = new OffscreenCanvas(1, 1).getContext('2d')!
      looked.drawImage(bitmap, 0, 0)
      looked.getImageData(0, 0, 1, 1)
      return performance.now() - start
    }
    const taken: [GraphForm, number][] = []
    for (const form of graphForms) {
      const times = [await paint(form), await paint(form), await paint(form), await paint(form)]
      // The second fastest of four runs counts, so a slow first run or a single hiccup drops out:
      // 90, 41, 43 and 40 give 41.
      taken.push([form, times.sort((a, b) => a - b)[1]!])
    }
    return taken
  },
}
export type ThemePaintingPage = typeof page
;(window as unknown as { page: ThemePaintingPage }).page = page
