/*
 * Keeps small values under ids for callers: sizes and points with a measure in families of its
 * own, rectangles in the family shared through the held objects. Setters change a size in place,
 * while rounding and cloning answer with a new one. Sizes and measured points are let go when the
 * map is replaced.
 */
import { DataError } from '@/engine/data/DataError'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

interface Size {
  width: number
  height: number
}

/** Sizes, rectangles and points with a measure. */
export function createValueObjects({ session, points, rectangles }: HeldObjects) {
  const sizes = new Handles<Size>('size')
  const measured = new Handles<[x: number, y: number, m: number]>('point')
  session.events.on('mapReplaced', () => {
    for (const family of [sizes, measured]) (family as Handles<unknown>).letGo()
  })
  // Makes a new size from a held one and leaves that as it is; cloning is the case where the
  // change does nothing.
  const changed = (id: string, change: (value: number) => number) => {
    const { width, height } = sizes.of(id)
    return sizes.hold({ width: change(width), height: change(height) })
  }
  // Refuses NaN and the infinities. Zero and negative numbers pass, and isEmpty tells them.
  const side = (value: number): number => {
    if (!Number.isFinite(value)) throw new DataError('BadValue', 'A size consists of numbers')
    return value
  }

  return {
    JSSize2D: {
      createObj: async (width: number, height: number) =>
        sizes.hold({ width: side(width), height: side(height) }),
      ceiling: async (id: string) => changed(id, Math.ceil),
      round: async (id: string) => changed(id, Math.round),
      clone: async (id: string) => changed(id, (value) => value),
      equals: async (id: string, other: string) => {
        const [one, two] = [sizes.of(id), sizes.of(other)]
        return one.width === two.width && one.height === two.height
      },
      getWidth: async (id: string) => sizes.of(id).width,
      getHeight: async (id: string) => sizes.of(id).height,
      // One side of 0 or less is enough to make a size empty.
      isEmpty: async (id: string) => !(sizes.of(id).width > 0 && sizes.of(id).height > 0),
      toString: async (id: string) => `${sizes.of(id).width} × ${sizes.of(id).height}`,
      setWidth: async (id: string, width: number) => {
        sizes.of(id).width = side(width)
      },
      setHeight: async (id: string, height: number) => {
        sizes.of(id).height = side(height)
      },
    },
    JSPointM: {
      createObjByXYM: async (x: number, y: number, m: number) => measured.hold([x, y, m]),
      createObj: async () => measured.hold([0, 0, 0]),
      getX: async (id: string) => measured.of(id)[0],
      getY: async (id: string) => measured.of(id)[1],
      getM: async (id: string) => measured.of(id)[2],
    },
    JSRectangle2D: {
      createObjBy2Pt: async (one: string, other: string) => {
        const [[ax = 0, ay = 0], [bx = 0, by = 0]] = [points.of(one), points.of(other)]
        // The corners may come in any order: (5, 1) and (2, 7) give left 2, right 5, bottom 1 and
        // top 7.
        const [left, right, bottom, top] = [
          Math.min(ax, bx),
          Math.max(ax, bx),
          Math.min(ay, by),
          Math.max(ay, by),
        ]
        return { rectangle2DId: rectangles.hold({ left, right, bottom, top }) }
      },
      createObj: async () => ({ rectangle2DId: rectangles.hold({ left: 0, right: 0, bottom: 0, top: 0 }) }),
    },
  }
}
