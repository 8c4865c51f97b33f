/*
 * Describes points, lines and regions, with the kinds that share the geometry operations naming
 * Geometry as their base. Two helpers choose between making an empty object and one with
 * coordinates, going by the type of the arguments and never throwing.
 */
import type { ClassTable } from '../makeClasses'

/** With two numbers a point is made there, with anything else it is empty. */
const planPoint = (x?: unknown, y?: unknown) =>
  typeof x === 'number' && typeof y === 'number'
    ? (['createObjByXY', x, y] as const)
    : (['createObj'] as const)

/**
 * An empty array still counts as positions and takes the createObjByPts form; only something that
 * is no array makes an empty line.
 */
const planLine = (positions?: readonly { x: number; y: number }[]) =>
  Array.isArray(positions) ? (['createObjByPts', positions] as const) : (['createObj'] as const)

/**
 * Point2D and GeoPoint share planPoint, and GeoLine and GeoLineM share planLine, so a change to
 * either helper reaches both classes.
 */
export const geometry = {
  Point2D: {
    operations: {
      createObj: { free: true, plan: planPoint, makes: 'Point2D', answers: 'point2DId' },
      getX: { answers: '*' },
      getY: { answers: '*' },
    },
  },
  Point: {
    operations: {
      createObj: { free: true, makes: 'Point', answers: 'pointId' },
      getX: { answers: '*' },
      getY: { answers: '*' },
    },
  },
  Geometry: {
    operations: {
      getInnerPoint: { makes: 'Point2D', answers: 'point2DId' },
      setStyle: { takes: ['_OVGeoStyleId'] },
      getID: { answers: '*' },
      getType: { answers: '*' },
    },
  },
  GeoPoint: {
    base: 'Geometry',
    operations: {
      createObj: { free: true, plan: planPoint, makes: 'GeoPoint', answers: 'geoPointId' },
      getX: { answers: 'coordsX' },
      getY: { answers: 'coordsY' },
    },
  },
  GeoLine: {
    base: 'Geometry',
    operations: {
      createObj: { free: true, plan: planLine, makes: 'GeoLine', answers: 'geoLineId' },
    },
  },
  GeoLineM: {
    base: 'Geometry',
    handle: '_OVGeoLineId',
    operations: { createObj: { free: true, plan: planLine, makes: 'GeoLineM', answers: '*' } },
  },
  GeoRegion: { base: 'Geometry', operations: {} },
} as const satisfies Record<string, ClassTable>
