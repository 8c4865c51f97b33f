import type { DataFile } from './DataFile'
import { shapesOf } from './geopackage/geometryBlob'
import { quoteName } from './quoteName'
import type { FeatureChange, Value } from './types'

/**
 * The changes that take objects out of a data file with a position that is no number: other programs store these, too.
 */
export function unplacedObjects({ db, tables }: DataFile): FeatureChange[] {
  const changes: FeatureChange[] = []
  for (const { name, key, geometry, isView } of tables) {
    if (!geometry || isView) continue
    db.each(`SELECT ${quoteName(key)}, ${quoteName(geometry)} FROM ${quoteName(name)}`, [], (row) => {
      const [id, shape] = row.row()
      if (isUnplaced(shape!)) changes.push({ dataset: name, id: Number(id), before: null, after: null })
    })
  }
  return changes
}

function isUnplaced(shape: Value): boolean {
  if (!(shape instanceof Uint8Array)) return false
  try {
    return !shapesOf(shape).every(({ coordinates }) => areNumbers(coordinates))
  } catch {
    // Whoever asks for a damaged shape hears of it.
    return false
  }
}

/** Whether all positions of a shape are. */
export const areNumbers = (part: unknown): boolean =>
  Array.isArray(part) ? part.every(areNumbers) : Number.isFinite(part)
