/*
 * Holds the table of datum transformations and builds from it the entries of a list and a blank
 * set of parameters.
 */
import type { DatumTransformParams } from '@/bridge/EngineBridge'

/** The ways from one datum to another. Their names are the same in every language. */
const methods = [
  { name: 'Geocentric Translation (3-para)', id: 9603, paraNumber: 3 },
  { name: 'Molodensky (3-para)', id: 9604, paraNumber: 3 },
  { name: 'Abridged Molodensky (3-para)', id: 9605, paraNumber: 3 },
  { name: 'Position Vector (7-para)', id: 9606, paraNumber: 7 },
  { name: 'Coordinate Frame (7-para)', id: 9607, paraNumber: 7 },
  { name: 'Buras Wolf (7-para)', id: 9608, paraNumber: 7 },
] as const

export type TransformationMethod = (typeof methods)[number] & { key: string; value: string }

/**
 * Each call makes new objects, with the name as both key and value, so the names must stay
 * distinct.
 */
export const getCoordSysTransMethodData = (): TransformationMethod[] =>
  methods.map((method) => ({ ...method, key: method.name, value: method.name }))

/**
 * All seven values start at zero even when `paraNumber` is 3; only the count tells the two kinds
 * apart.
 */
export const getDefaultParameter = (paraNumber: number): DatumTransformParams => ({
  paraNumber,
  ...{ offsetX: 0, offsetY: 0, offsetZ: 0 },
  ...{ rotationX: 0, rotationY: 0, rotationZ: 0, ratitionDifference: 0 },
})
