import Flatbush from 'flatbush'
import type { Shapes } from './Shapes'

export type OverlayName = 'clip' | 'erase' | 'identity' | 'intersect' | 'union' | 'update' | 'xOR'

interface Recipe {
  /** What of `a` lies in `b`, whole. */
  inside?: boolean
  /** One piece for each object of `a` with each of `b`. */
  pairs?: boolean
  restOfA?: boolean
  restOfB?: boolean
  allOfB?: boolean
}

/** What each overlay is made of. */
export const recipes: Record<OverlayName, Recipe> = {
  clip: { inside: true },
  erase: { restOfA: true },
  intersect: { pairs: true },
  identity: { pairs: true, restOfA: true },
  union: { pairs: true, restOfA: true, restOfB: true },
  xOR: { restOfA: true, restOfB: true },
  update: { restOfA: true, allOfB: true },
}

/** A piece of the result, with the places of the objects in `a` and `b` that it comes from; −1 for none. */
export type Take = (wkb: Uint8Array, a: number, b: number) => void

/**
 * Lays the regions `b` over `a`, which may be points, lines or regions. Pieces thinner than `thin` are left out: borders
 * drawn twice never quite agree. Answers how many objects could not be worked out; all others are there.
 */
export function overlay(
  shapes: Shapes,
  name: OverlayName,
  [a, b]: [a: number[], b: number[]],
  thin: number,
  take: Take,
  tell: (share: number) => void,
): number {
  const { native } = shapes
  const recipe = recipes[name]
  const [sideA, sideB] = [new Side(shapes, a), new Side(shapes, b)]
  const isWholeB = recipe.restOfB || recipe.allOfB
  const steps = a.length + (isWholeB ? b.length : 0)
  const failed = new Set<number>()
  let done = 0

  const give = (result: number, one: number, other: number) => {
    if (!result) failed.add(one < 0 ? a.length + other : one)
    const dimension = native.GEOSGeom_getDimensions(one < 0 ? b[other] : a[one])
    const piece = result && shapes.tidy(result, dimension, thin)
    if (piece) take(shapes.write(piece), one, other)
    shapes.free(piece)
  }
  const rest = (shape: number, side: Side) => {
    const cover = side.cover(shape)
    if (cover === null) return shapes.copy(shape)
    const result = cover && native.GEOSDifference(shape, cover)
    shapes.free(cover)
    return result
  }
  const within = (shape: number, side: Side, one: number) => {
    const cover = side.cover(shape)
    if (cover !== null) give(cover && native.GEOSIntersection(shape, cover), one, -1)
    shapes.free(cover ?? 0)
  }

  for (const [place, shape] of a.entries()) {
    if (++done % 64 === 0) tell(done / steps)
    if (recipe.inside) within(shape, sideB, place)
    if (recipe.pairs)
      for (const other of sideB.near(shape)) give(native.GEOSIntersection(shape, b[other]), place, other)
    if (recipe.restOfA) give(rest(shape, sideB), place, -1)
  }
  if (isWholeB)
    for (const [place, shape] of b.entries()) {
      if (++done % 64 === 0) tell(done / steps)
      give(recipe.allOfB ? shapes.copy(shape) : rest(shape, sideA), -1, place)
    }
  return failed.size
}

/** All shapes of one dataset, found by place. */
class Side {
  readonly #shapes: Shapes
  readonly #all: number[]
  readonly #index: Flatbush | undefined
  #isCoverage: boolean | undefined

  constructor(shapes: Shapes, all: number[]) {
    this.#shapes = shapes
    this.#all = all
    if (!all.length) return
    this.#index = new Flatbush(all.length)
    for (const shape of all) this.#index.add(...shapes.box(shape))
    this.#index.finish()
  }

  near(shape: number): number[] {
    const found = this.#index?.search(...this.#shapes.box(shape)) ?? []
    return found.sort((one, other) => one - other)
  }

  /** Everything around a shape as one, or null. Taken away one by one, neighbours would leave slivers. */
  cover(shape: number): number | null {
    const near = this.near(shape).map((place) => this.#shapes.copy(this.#all[place]))
    if (near.length < 2) return near[0] ?? null
    const { native } = this.#shapes
    const together = this.#shapes.collect(near)
    // Where neighbours overlap, the quick way answers nonsense without a word.
    const cover = this.#isQuick() ? native.GEOSCoverageUnion(together) : native.GEOSUnaryUnion(together)
    this.#shapes.free(together)
    return cover
  }

  #isQuick(): boolean {
    if (this.#isCoverage === undefined) {
      const all = this.#shapes.collect(this.#all.map((shape) => this.#shapes.copy(shape)))
      this.#isCoverage = this.#shapes.native.GEOSCoverageIsValid(all, 0, 0) === 1
      this.#shapes.free(all)
    }
    return this.#isCoverage
  }
}
