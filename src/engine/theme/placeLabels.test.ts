/*
 * Moves a crowded map step by step and hands each picture's labels to the next, checking that they
 * stay put and never overlap.
 */
import { expect, test } from 'vitest'
import { Room } from '../view/paint/Room'
import { placeLabels } from './placeLabels'

const width = 600
const count = 2000
/** The same dice on every run. */
let seed = 5
/**
 * The product stays far below 2 ** 53, so the remainder is exact and each run gives the same
 * places.
 */
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}
/**
 * From -300 to 900, beyond both edges of the 600 wide view, so that labels enter and leave as it
 * moves.
 */
const places = Array.from({ length: 2 * count }, () => random() * 1200 - 300)

function place(across: number, before?: Map<number, number>) {
  const camera = { center: [width / 2 - across, 0], resolution: 1, rotation: 0, width, height: width }
  // All zeros: as sizes they rank every object alike, which leaves the order to the ids.
  const all = new Float32Array(count)
  const marks = new Room(camera)
  return placeLabels(
    {
      ids: Float64Array.from(all, (_, n) => n + 1),
      points: places.map((value, n) => (n % 2 ? value : value + across)),
      widths: all.map(() => 50),
      heights: all.map(() => 14),
      sizes: all,
      clearance: all.map(() => 7),
    },
    { room: new Room(camera), marks },
    before,
  )
}

test('labels that found room keep it and their side while the map moves, and none covers another', () => {
  let shown = place(0)
  expect(shown.length).toBeGreaterThan(200)
  for (let across = 0; across < 200; across += 23) {
    // The map is keyed by id, which is the place plus one.
    const next = place(across, new Map(shown.map(({ at, side }) => [at + 1, side])))
    const sides = new Map(next.map(({ at, side }) => [at, side]))
    // Where the edge cuts a label off, it may go.
    const stay = shown.filter(({ x, y }) => x > 30 && x + 23 < width - 30 && y > 10 && y < width - 10)
    expect(stay.filter(({ at, side }) => sides.get(at) !== side)).toEqual([])
    // Boxes of 50 by 14 overlap when their middles are nearer than that in both directions.
    for (const a of next)
      expect(next.filter((b) => a !== b && Math.abs(a.x - b.x) < 50 && Math.abs(a.y - b.y) < 14)).toEqual([])
    shown = next
  }
})
