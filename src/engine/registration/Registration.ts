import { type TransformationKind, TransformationMode } from '../codes/TransformationMode'
import { DataError } from '../data/DataError'
import { transformer } from '../geometry/crs'
import type { CoordinateSystem, Position } from '../geometry/types'
import { fitPairs, type PointPair } from './fitPairs'

/** Control points with all that is needed to apply them to other data. */
export interface Registration {
  mode: TransformationKind
  pairs: PointPair[]
  /** The systems that the originals and the targets are in. */
  from: CoordinateSystem
  to: CoordinateSystem
}

/** The way of data that are in some system. Without a known one their numbers are taken as they are. */
export function wayBy({ mode, pairs, from }: Registration, crs: CoordinateSystem): (p: Position) => Position {
  const { move } = fitPairs(mode, pairs)
  const first = transformer(crs, from)
  return first ? (position) => move(first(position)) : move
}

export const registrationEnding = 'registration'
const version = 1

export const registrationText = (registration: Registration): string =>
  JSON.stringify({ quorvi: 'registration', version, ...registration }, null, 1)

/** The text may come from anywhere. */
export function readRegistration(text: string): Registration {
  const damaged = new DataError('Damaged', 'This is no registration file')
  let given: Partial<Record<keyof Registration | 'quorvi' | 'version', unknown>>
  try {
    given = Object(JSON.parse(text))
  } catch {
    throw damaged
  }
  const { quorvi, mode, pairs, from, to } = given
  if (quorvi !== 'registration') throw damaged
  if (Number(given.version) > version)
    throw new DataError('WrongKind', 'This registration file was made by a later version')
  const isKnown = Object.values(TransformationMode).some((each) => each === mode)
  if (!isKnown || !Array.isArray(pairs) || !pairs.every(isPair) || !isSystem(from) || !isSystem(to))
    throw damaged
  return { mode: mode as TransformationKind, pairs, from, to }
}

const isPosition = (value: unknown): value is Position =>
  Array.isArray(value) && value.length >= 2 && value.every(Number.isFinite)

function isPair(value: unknown): value is PointPair {
  const { original, target }: Partial<PointPair> = Object(value)
  return isPosition(original) && isPosition(target)
}

function isSystem(value: unknown): value is CoordinateSystem {
  const { name, definition }: Partial<CoordinateSystem> = Object(value)
  return typeof name === 'string' && typeof definition === 'string'
}
