import type { GraphForm } from './types'

/** A piece of a graph in the colour of its field, or −1: the ground that it stands on. Places are layout units, seen from the object's own. */
export interface GraphPart {
  field: number
  /** x and y in turn. */
  points: number[]
  /** Drawn as a line; everything else is filled. */
  isLine?: boolean
  /** The outline of all other pieces together. */
  isWhole?: boolean
  /** How bright beside the field's colour; the sides of a body are darker, its top is lighter. */
  light?: number
}

/**
 * The pieces of one graph, the hindmost first. `shares` say for each field how large it is beside the greatest of all
 * graphs, which is `size` wide or high; below 0 it hangs down. For pies, rings and stacks they are parts of `whole`.
 */
type Draw = (shares: readonly number[], size: number, whole: number) => GraphPart[]

const darker = 0.72
const lighter = 1.15
/** The height of a round piece with depth, beside its width. */
const pressed = 0.6

/** Corners of an arc between two angles, clockwise from the top; `flat` presses it down. */
function arc(from: number, to: number, radius: number, flat = 1, down = 0): number[] {
  // Enough corners that none is seen.
  const steps = Math.max(2, Math.ceil((Math.abs(to - from) / (2 * Math.PI)) * 7 * Math.sqrt(radius)))
  const points: number[] = []
  for (let step = 0; step <= steps; step++) {
    const angle = from + ((to - from) * step) / steps
    points.push(radius * Math.sin(angle), down - radius * Math.cos(angle) * flat)
  }
  return points
}

/** A round piece with its tip in the middle. */
function sector(from: number, to: number, radius: number, flat = 1, down = 0): number[] {
  const points = arc(from, to, radius, flat, down)
  if (to - from < 6.283) points.push(0, down)
  return points
}

const rectangle = (left: number, top: number, right: number, bottom: number) => [
  ...[left, top, right, top],
  ...[right, bottom, left, bottom],
]

/** The pieces of a circle for shares of a whole, one after another. */
function slices(shares: readonly number[], draw: (field: number, from: number, to: number) => GraphPart[]) {
  const sum = shares.reduce((all, share) => all + Math.max(0, share), 0)
  let angle = 0
  return shares.flatMap((share, field) => {
    if (share <= 0) return []
    const from = angle
    angle += (share / sum) * 2 * Math.PI
    return draw(field, from, angle)
  })
}

/** A flat piece with the part of its rim that faces the viewer: that is the lower half of the circle. */
function solid(field: number, from: number, to: number, radius: number, depth: number): GraphPart[] {
  const [start, end] = [Math.max(from, Math.PI / 2), Math.min(to, (3 * Math.PI) / 2)]
  const top = { field, points: sector(from, to, radius, pressed, -depth / 2) }
  if (end <= start) return [top]
  const rim = arc(start, end, radius, pressed, depth / 2)
  // Straight across from end to end: the top covers what is too much.
  rim.push(rim.at(-2)!, rim.at(-1)! - depth, rim[0], rim[1] - depth)
  return [{ field, points: rim, light: darker }, top]
}

/** A whole circle, or a flat piece and its rim. */
const round = (radius: number, flat = 1, depth = 0): GraphPart => ({
  field: -1,
  isWhole: true,
  points: [
    ...arc(-Math.PI / 2, Math.PI / 2, radius, flat, -depth / 2),
    ...arc(Math.PI / 2, (3 * Math.PI) / 2, radius, flat, depth / 2),
  ],
})

/** Rims first, so that none covers the top of a neighbour. */
const rimsFirst = (parts: GraphPart[]) => [
  ...parts.filter(({ light }) => light),
  ...parts.filter(({ light }) => !light),
]

/** A column from one height to another; with depth it shows its right side and its top. */
function column(field: number, left: number, width: number, from: number, to: number, depth: number) {
  const [top, bottom] = [-Math.max(from, to), -Math.min(from, to)]
  const right = left + width
  const parts: GraphPart[] = [{ field, points: rectangle(left, top, right, bottom) }]
  if (!depth) return parts
  const side = [right, top, right + depth, top - depth, right + depth, bottom - depth, right, bottom]
  const lid = [left, top, left + depth, top - depth, right + depth, top - depth, right, top]
  return [{ field, points: side, light: darker }, { field, points: lid, light: lighter }, ...parts]
}

const columns =
  (depth: number): Draw =>
  (shares, size) => {
    const width = Math.min(size / 4, size / shares.length) * (depth ? 0.8 : 1)
    const left = (-width * shares.length) / 2
    return shares.flatMap((share, n) =>
      share ? column(n, left + n * width, width * (depth ? 0.8 : 0.9), 0, share * size, depth * width) : [],
    )
  }

const stack =
  (depth: number): Draw =>
  (shares, size, whole) => {
    const width = size / 4
    const sum = shares.reduce((all, share) => all + Math.max(0, share), 0)
    let height = 0
    return shares.flatMap((share, n) => {
      if (share <= 0) return []
      const from = height
      height += (share / sum) * whole * size
      return column(n, -width / 2, width, from, height, depth * width)
    })
  }

/** Where the values of the fields stand beside each other, for forms that run from one to the next. */
function places(shares: readonly number[], size: number): [x: number, y: number][] {
  const step = Math.min(size / 3, size / shares.length)
  return shares.map((share, n) => [(n + 0.5 - shares.length / 2) * step, -share * size])
}

const dot = (field: number, [x, y]: [number, number], radius: number): GraphPart => ({
  field,
  points: sector(0, 2 * Math.PI, radius).map((value, n) => value + (n % 2 ? y : x)),
})

const dotSize = (size: number) => Math.max(1.8, size * 0.06)

/** What shows how high values stand: a line below them all, and more that belongs to no field. */
function ground(at: [x: number, y: number][], lines: number[][] = []): GraphPart[] {
  const half = at.length > 1 ? (at[1][0] - at[0][0]) / 2 : 6
  return [[at[0][0] - half, 0, at.at(-1)![0] + half, 0], ...lines].map((points) => ({
    field: -1,
    points,
    isLine: true,
  }))
}

/** Each field has the half of the way to its neighbours. */
function halves(shares: readonly number[], size: number, isStep: boolean): [x: number, y: number][][] {
  const at = places(shares, size)
  const half = Math.min(size / 3, size / shares.length) / 2
  return at.map(([x, y], n) => {
    const edge = (other: [number, number] | undefined, side: number): [number, number] => [
      x + side * half,
      isStep || !other ? y : (y + other[1]) / 2,
    ]
    return [edge(at[n - 1], -1), [x, y], edge(at[n + 1], 1)]
  })
}

export const graphParts: Record<GraphForm, Draw> = {
  area: (shares, size) =>
    halves(shares, size, false).map((top, field) => ({
      field,
      points: [...top, [top[2][0], 0], [top[0][0], 0]].flat(),
    })),
  step: (shares, size) => [
    ...ground(places(shares, size)),
    ...halves(shares, size, true).map((tread, field, all) => ({
      field,
      points: [...tread, ...(all[field + 1] ? [all[field + 1][0]] : [])].flat(),
      isLine: true,
    })),
  ],
  line: (shares, size) => [
    ...ground(places(shares, size), [places(shares, size).flat()]),
    ...places(shares, size).map((place, field) => dot(field, place, dotSize(size))),
  ],
  point: (shares, size) => [
    ...ground(
      places(shares, size),
      places(shares, size).map(([x, y]) => [x, 0, x, y]),
    ),
    ...places(shares, size).map((place, field) => dot(field, place, dotSize(size) * 1.3)),
  ],
  bar: columns(0),
  bar3d: columns(0.35),
  pie: (shares, size, whole) => [
    round((whole * size) / 2),
    ...slices(shares, (field, from, to) => [{ field, points: sector(from, to, (whole * size) / 2) }]),
  ],
  pie3d: (shares, size, whole) => [
    round((whole * size) / 2, pressed, whole * size * 0.16),
    ...rimsFirst(
      slices(shares, (field, from, to) => solid(field, from, to, (whole * size) / 2, whole * size * 0.16)),
    ),
  ],
  rose: (shares, size) =>
    shares.flatMap((share, n) =>
      share > 0 ? [{ field: n, points: sector(...turn(n, shares.length), (share * size) / 2) }] : [],
    ),
  rose3d: (shares, size) =>
    rimsFirst(
      shares.flatMap((share, n) =>
        share > 0 ? solid(n, ...turn(n, shares.length), (share * size) / 2, size * 0.08) : [],
      ),
    ),
  stackBar: stack(0),
  stackBar3d: stack(0.35),
  ring: (shares, size, whole) =>
    slices(shares, (field, from, to) => [
      {
        field,
        points: [...arc(from, to, (whole * size) / 2), ...arc(to, from, (whole * size) / 4)],
      },
    ]),
}

const turn = (place: number, count: number): [from: number, to: number] => [
  (place * 2 * Math.PI) / count,
  ((place + 1) * 2 * Math.PI) / count,
]
