/*
 * Describes small value classes: sizes, measured points and rectangles. The creators of `PointM`
 * and `Rectangle2D` look at their arguments to choose between an engine method that takes values
 * and one that takes none.
 */
import type { ClassTable, Wrap } from '../makeClasses'

type Corner = { _OVPoint2DId?: string } | undefined

export const values = {
  Size2D: {
    isCalm: true,
    operations: {
      createObj: { free: true, makes: 'Size2D', answers: '*' },
      ceiling: { free: true, takes: ['_OVSize2DId'], makes: 'Size2D', answers: '*' },
      round: { makes: 'Size2D', answers: '*' },
      clone: { makes: 'Size2D', answers: '*' },
      equals: { takes: ['_OVSize2DId'], answers: '*' },
      getWidth: { answers: '*' },
      getHeight: { answers: '*' },
      isEmpty: { answers: '*' },
      toString: { answers: '*' },
      setWidth: {},
      setHeight: {},
    },
  },
  PointM: {
    handle: 'OVPointMId',
    operations: {
      createObj: {
        free: true,
        // Three leading numbers are needed, and extra arguments are cut off: (1, 2, 3, 4) sends 1,
        // 2 and 3. With fewer, or with a string such as '2' among them, the point is created
        // without values.
        plan: (...all: unknown[]) =>
          all.length > 2 && all.slice(0, 3).every((each) => typeof each === 'number')
            ? ['createObjByXYM', ...all.slice(0, 3)]
            : ['createObj'],
        makes: 'PointM',
        answers: '*',
      },
      getX: { answers: '*' },
      getY: { answers: '*' },
      getM: { answers: '*' },
    },
  },
  Rectangle2D: {
    operations: {
      createObj: {
        free: true,
        plan(one?: Corner, other?: Corner) {
          // Both corners must have an id. With only one, that one is left out and the rectangle is
          // created with nothing.
          const corners = [one?._OVPoint2DId, other?._OVPoint2DId]
          const isGiven = corners.every((id) => id !== undefined)
          console.log(isGiven ? 'create by two Point2D objects.' : 'create with nothing.')
          return isGiven ? ['createObjBy2Pt', ...corners] : ['createObj']
        },
        // The id comes inside an object here, while `returnObj` gets it directly and wraps it
        // without a promise.
        reads: ({ rectangle2DId }: { rectangle2DId: string }, wrap: Wrap) =>
          wrap('Rectangle2D', rectangle2DId),
      },
      /** Answers at once. */
      returnObj: { now: (wrap: Wrap, id: string) => wrap('Rectangle2D', id) },
    },
  },
} as const satisfies Record<string, ClassTable>
