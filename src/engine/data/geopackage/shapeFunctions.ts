import type { Bounds } from '../../geometry/types'
import type { Value } from '../types'
import { storedBounds } from './geometryBlob'

const side = (name: keyof Bounds) => (blob: Value) =>
  (blob instanceof Uint8Array ? storedBounds(blob)?.[name] : null) ?? null

/** Functions that the spatial index of another program's file calls whenever an object changes. */
export const shapeFunctions: Record<string, (blob: Value) => Value> = {
  ST_MinX: side('left'),
  ST_MinY: side('bottom'),
  ST_MaxX: side('right'),
  ST_MaxY: side('top'),
  ST_IsEmpty: (blob) => (blob instanceof Uint8Array ? Number(storedBounds(blob) === null) : null),
}
