/*
 * Offers 400 scattered boxes to a room, checks that those taken don't overlap, and repeats it with
 * camera and boxes shifted together.
 */
import { expect, test } from 'vitest'
import { type Box, Room } from './Room'

test('what finds room keeps clear of the others, and finds it again after the map was moved', () => {
  const camera = { center: [1000, 1000], resolution: 1, rotation: 0, width: 300, height: 200 }
  // The multipliers scatter the boxes but give the same ones on each run, in the same order, on
  // which the result depends.
  const boxes: Box[] = Array.from({ length: 400 }, (_, n) => {
    const [left, top] = [(n * 7919) % 260, (n * 104_729) % 180]
    return [left, top, left + 30, top + 12]
  })
  const taken = (dx: number) => {
    const room = new Room({ ...camera, center: [1000 - dx, 1000] })
    return boxes.filter(([left, top, right, bottom]) => room.take([left + dx, top, right + dx, bottom]))
  }
  const here = taken(0)
  for (const [place, a] of here.entries())
    for (const b of here.slice(place + 1))
      expect(a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3], `${a} and ${b}`).toBe(false)
  expect(here.length).toBeGreaterThan(40)
  for (const dx of [1, 2.5, 7]) expect(taken(dx)).toEqual(here)
  // A width of 300 makes 77 columns, and 310 lies past the last.
  expect(new Room(camera).take([310, 20, 340, 32])).toBe(false)
})
