/*
 * Turns places into overlay items, with one function for each kind of chart. Grid and density
 * first sum the values by cell, clusters join what lies close, and relations follow the links
 * between places. All but clusters pass their numbers through `colored`, whose classes go back
 * with the items for the legend. Sizes given in layout units become map units through `stepped`,
 * while `runners` draws the moving marks apart from the rest.
 */
import { TextAlignment } from '@/engine/codes/TextAlignment'
import { defaultStyle } from '@/engine/document/defaultStyle'
import type { Position } from '@/engine/geometry/types'
import { classesOfRanges } from '@/engine/theme/classesOf'
import type { RangeClasses } from '@/engine/theme/types'
import { thinned } from '@/engine/view/thinned'
import type { OverlayItem } from '@/engine/view/types'
import { classesOfPlaces } from './classesOfPlaces'
import type { ChartLook, ChartPlace } from './types'

interface DrawnChart {
  items: OverlayItem[]
  /** What its colours mean. */
  classes?: RangeClasses
}

/** `pixel`: map units of one layout unit. */
type Draw = (places: readonly ChartPlace[], look: ChartLook, pixel: number) => DrawnChart

/** Layout units. */
const cellSize = 32
const clusterRoom = 56

/** Doubled or halved with the scale, so that cells stay where they are while the map comes a little nearer. */
const stepped = (size: number, pixel: number) => size * 2 ** Math.round(Math.log2(pixel))

interface Cell {
  column: number
  row: number
  sum: number
}

/**
 * Cells without places are missing from the result rather than present with 0. `floor` also sorts
 * negative coordinates rightly: at size 32, x = -1 is in column -1.
 */
function cellsOf(places: readonly ChartPlace[], size: number): Map<string, Cell> {
  const cells = new Map<string, Cell>()
  for (const { at, value } of places) {
    const [column, row] = cellAt(at, size)
    const cell = cells.get(`${column} ${row}`) ?? { column, row, sum: 0 }
    cell.sum += value
    cells.set(`${column} ${row}`, cell)
  }
  return cells
}
const cellAt = ([x, y]: Position, size: number) => [Math.floor(x / size), Math.floor(y / size)] as const

/**
 * The nine steps to a cell's neighbours, with [0, 0] for the cell itself.
 */
const around = [-1, 0, 1].flatMap((right) => [-1, 0, 1].map((up) => [right, up] as const))

/**
 * Colours come back in the order of the values, so callers find theirs by the same index.
 */
function colored(values: Float64Array, look: ChartLook) {
  const classes = classesOfPlaces(values, look.colors)
  const places = classesOfRanges({ numbers: values }, classes)
  return { classes, colors: Array.from(places, (place) => classes.items[place]!.color) }
}

const usual = defaultStyle(0)
const disc = (at: Position, color: string, size: number): OverlayItem => ({
  geometry: { type: 'Point', coordinates: at },
  style: { marker: { ...usual.marker, symbol: 0, color, size } },
})

/** What lies in each cell of a grid, by the colour of the cell. */
const grid: Draw = (places, look, pixel) => {
  const size = stepped(cellSize, pixel)
  const cells = [...cellsOf(places, size).values()]
  const { classes, colors } = colored(
    Float64Array.from(cells, ({ sum }) => sum),
    look,
  )
  const items = cells.map(({ column, row }, n): OverlayItem => {
    // Column 2 at size 32 reaches from 64 to 96.
    const [left, bottom, right, top] = [column, row, column + 1, row + 1].map((each) => each * size)
    const corners = [
      [left, bottom],
      [right, bottom],
      [right, top],
      [left, top],
      [left, bottom],
    ] as Position[]
    return {
      geometry: { type: 'Polygon', coordinates: [corners] },
      style: {
        fill: { ...usual.fill, symbol: 0, color: colors[n]!, opacity: 0.7 },
        line: { ...usual.line, symbol: 0, color: '#FFFFFF', width: 0.15, opacity: 0.8 },
      },
    }
  })
  return { items, classes }
}

/** Each place in the colour of how much lies around it. */
const density: Draw = (places, look, pixel) => {
  const size = stepped(cellSize, pixel)
  const cells = cellsOf(places, size)
  // A place counts its own cell and the eight around it, so a cell border between two near places
  // doesn't part them.
  const sums = Float64Array.from(places, ({ at }) => {
    const [column, row] = cellAt(at, size)
    return around.reduce(
      (sum, [right, up]) => sum + (cells.get(`${column + right} ${row + up}`)?.sum ?? 0),
      0,
    )
  })
  const { classes, colors } = colored(sums, look)
  return { items: places.map(({ at }, n) => disc(at, colors[n]!, 2.6)), classes }
}

/** One disc for places that lie too close to be told apart, with what they come to. */
const clusters: Draw = (places, look, pixel) => {
  // `thinned` is given each position as `place`; the rest of the place stays on the item, as its
  // value is needed below.
  const groups = thinned(
    places.map((place) => ({ ...place, place: place.at })),
    stepped(clusterRoom, pixel),
  )
  const items = groups.flatMap(({ item, behind }): OverlayItem[] => {
    // A place with nothing behind it is drawn as a small disc without a number.
    if (!behind.length) return [disc(item.at, look.unfoldColor, 3)]
    const all = [item, ...behind]
    const said = look.says === 'count' ? all.length : all.reduce((sum, { value }) => sum + value, 0)
    // Six digits hide the rounding errors of sums: 0.1 + 0.2 reads 0.3. Larger sums are rounded
    // too, so 1234567 reads 1234570.
    const text = String(Number(said.toPrecision(6)))
    // The disc grows with the number of places and with the length of its text, so that the number
    // fits. For 100 places that say "100" it is 6 + 3 + 1.8 = 10.8; the share for the number of
    // places stops growing at 10,000. The text comes second, to lie over the disc.
    return [
      disc(item.at, look.foldColor, 6 + 1.5 * Math.min(4, Math.log10(all.length)) + 0.6 * text.length),
      {
        geometry: { type: 'Point', coordinates: item.at },
        style: {
          text: {
            ...usual.text,
            ...{ size: 3.4, color: '#FFFFFF', bold: true, outline: false },
            alignment: TextAlignment.MIDDLECENTER,
          },
        },
        text,
      },
    ]
  })
  return { items }
}

/** Every line once, however places are related in circles. */
export function linksOf(places: readonly ChartPlace[]): [from: ChartPlace, to: ChartPlace][] {
  const seen = new Set<ChartPlace>()
  // A copy, because the walk below appends to it and the caller's array must stay as it is.
  const waiting = [...places]
  const links: [ChartPlace, ChartPlace][] = []
  // The loop also reaches what is pushed while it runs, so links are followed to any depth. `seen`
  // is what ends it when places lead back to each other.
  for (const from of waiting) {
    if (seen.has(from)) continue
    seen.add(from)
    for (const to of from.related) links.push([from, to])
    waiting.push(...from.related)
  }
  return links
}

/** Lines from places to those that they are related to. */
const relations: Draw = (places, look) => {
  const links = linksOf(places)
  // The set gives a place one mark, even if it was handed in and several lines lead to it.
  const ends = new Set([...places, ...links.map(([, to]) => to)])
  // A line takes its colour from the value of the place it leads to.
  const { classes, colors } = colored(
    Float64Array.from(links, ([, to]) => to.value),
    look,
  )
  const lines = links.map(
    ([from, to], n): OverlayItem => ({
      geometry: { type: 'LineString', coordinates: [from.at, to.at] },
      style: { line: { ...usual.line, symbol: 0, color: colors[n]!, width: look.lineWidth } },
    }),
  )
  const marks = [...ends].map((place) => {
    const color = place.related.length ? look.childColor : look.endColor
    return { ...disc(place.at, color, look.childSize), ...(place.name && { text: place.name }) }
  })
  // Marks come after the lines and so lie over them. Without links there are no colours to
  // explain, and the classes are left out.
  return { items: [...lines, ...marks], ...(links.length && { classes }) }
}

/** The marks that run along the lines, `share` of the way from 0 to 1. */
export function runners(places: readonly ChartPlace[], look: ChartLook, share: number): OverlayItem[] {
  return linksOf(places).map(([{ at: from }, { at: to }]) => {
    // A quarter of the way from x 0 to 8 is 2.
    const at = from.map((each, n) => each + (to[n]! - each) * share)
    const mark = disc(at, look.endColor, look.childSize * 0.8)
    return { ...mark, style: { marker: { ...mark.style.marker!, symbol: look.runner } } }
  })
}

export const chartKinds = { grid, density, clusters, relations }
export type ChartKind = keyof typeof chartKinds
