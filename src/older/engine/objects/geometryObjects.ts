/*
 * Builds tables of async operations whose callers pass string ids instead of objects. Creating
 * operations put a value into one of the shared holders of `held` and answer its id; reading and
 * styling operations look that id up again. JSGeoPoint and the lines are kept in `shapes` with a
 * geometry, while JSPoint2D and JSPoint keep bare x, y pairs in `points`, so an id of one family
 * means nothing to the other. `getInnerPoint` is the way from a shape to such a pair.
 */
import { middleOf } from '@/engine/geometry/middleOf'
import type { Geometry, Line, Position } from '@/engine/geometry/types'
import { kindOf } from '@/engine/selection'
import type { HeldObjects } from './HeldObjects'

/** Points, shapes and styles that callers make or were given. */
export function createGeometryObjects(held: HeldObjects) {
  const { points, shapes, looks } = held
  /** In the map's own numbers, until somebody says otherwise. */
  const made = (geometry: Geometry | null): string => shapes.hold({ id: 0, geometry, crs: null })
  const point = (x = 0, y = 0) => made({ type: 'Point', coordinates: [x, y] })
  const line = (positions: readonly { x: number; y: number }[]) => {
    const coordinates: Line = positions.map(({ x, y }) => [x, y])
    // A line needs two positions. With none or one the shape is held with a null geometry, and
    // `placeOf` throws for it until it has one.
    return made(coordinates.length > 1 ? { type: 'LineString', coordinates } : null)
  }
  const placeOf = (id: string): Position => {
    const { geometry } = shapes.of(id)
    if (!geometry) throw new Error('This shape is empty')
    return geometry.type === 'Point' ? geometry.coordinates : middleOf(geometry)
  }

  return {
    JSGeometry: {
      getInnerPoint: async (id: string) => ({ point2DId: points.hold(placeOf(id), `in ${id}`) }),
      async setStyle(id: string, style: string) {
        // The style is looked up now and its value kept on the shape, not the style's id.
        shapes.of(id).look = looks.of(style)
      },
      getID: async (id: string) => shapes.of(id).id,
      getType: async (id: string) => kindOf(shapes.of(id), ''),
    },
    JSGeoPoint: {
      createObjByXY: async (x: number, y: number) => ({ geoPointId: point(x, y) }),
      createObj: async () => ({ geoPointId: point() }),
      getX: async (id: string) => ({ coordsX: placeOf(id)[0] }),
      getY: async (id: string) => ({ coordsY: placeOf(id)[1] }),
    },
    JSGeoLine: {
      createObj: async () => ({ geoLineId: line([]) }),
      createObjByPts: async (positions: { x: number; y: number }[]) => ({ geoLineId: line(positions) }),
    },
    JSGeoLineM: {
      createObj: async () => line([]),
      createObjByPts: async (positions: { x: number; y: number }[]) => line(positions),
    },
    JSPoint2D: {
      createObjByXY: async (x: number, y: number) => ({ point2DId: points.hold([x, y]) }),
      createObj: async () => ({ point2DId: points.hold([0, 0]) }),
      getX: async (id: string) => points.of(id)[0],
      getY: async (id: string) => points.of(id)[1],
    },
    JSPoint: {
      createObj: async (x: number, y: number) => ({ pointId: points.hold([x, y]) }),
      getX: async (id: string) => points.of(id)[0],
      getY: async (id: string) => points.of(id)[1],
    },
    JSGeoStyle: {
      /** A style record as text, under an id that operations take. */
      createObj: async (record: string) => ({ geoStyleId: looks.hold(record) }),
      read: async (id: string) => looks.of(id),
    },
  }
}
