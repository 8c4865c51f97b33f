/*
 * Reads both datasets into shapes of the geometry library, the second carried into the coordinates
 * of the first, and has `overlay` cut them while the result table takes the pieces. Each piece
 * comes with places in the two lists of shapes, which lead to the keys of the objects it was cut
 * from. Failures in reading, cutting and storing are added up and reported at the end, but a
 * result without a single piece is an error.
 */
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { outlinePlots } from '../data/formats/outlinePlots'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import { carried } from '../geometry/carried'
import { transformer } from '../geometry/crs'
import { millimetre } from '../geometry/millimetre'
import type { Geometry } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { canHold, dimensionOf } from './dimensionOf'
import { type OverlayName, overlay, recipes } from './overlay'
import { makeResult } from './ResultTable'
import { Shapes } from './Shapes'

export interface OverlayOrder {
  name: string
  overlay: OverlayName
}

/** Share of reading the shapes. */
const readShare = 0.2

/** Lays the second dataset, which holds regions, over the first. */
export async function overlayDatasets(job: SideJob<OverlayOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut } = job
  const [source, over] = names.map((name) => from.table(name))
  const recipe = recipes[order.overlay]
  const isWholeB = Boolean(recipe.restOfB || recipe.allOfB)
  const isDrawing = source.kind === DatasetType.CAD
  // Where parts of the second dataset enter the result, it holds regions, so the first must hold
  // regions too. Otherwise a drawing is let through whatever it holds.
  if (isWholeB ? !canHold(source, 2) : !isDrawing && dimensionOf(source) < 0)
    throw new DataError('WrongKind', `${source.name} holds no ${isWholeB ? 'regions' : 'shapes to cut'}`)
  for (const table of [source, over]) outlinePlots(from, table)

  // The library would make heights up for regions that have none.
  const shapes = await Shapes.open(!isWholeB)
  const thin = millimetre(source.crs)
  const way = transformer(over.crs, source.crs)
  const one = readAll(shapes, from, source, isWholeB)
  tell(readShare / 2)
  // Both sides must share coordinates before they are cut. Without a way the shapes are read as
  // they stand.
  const other = readAll(shapes, from, over, true, way && ((geometry) => carried(geometry, way, 10 * thin)))
  tell(readShare)

  const { name, overlay: kind } = order
  const result = {
    ...{ name, crs: source.crs, multiPoint: source.shape === 'MULTIPOINT' },
    type: isWholeB ? DatasetType.REGION : source.kind,
    sources: recipe.pairs || isWholeB ? [source, over] : [source],
    // What replaces an object is described as that was.
    isMerged: recipe.allOfB,
  }
  // What a drawing has besides its regions is missed where all that is laid over each other is to be there.
  let failures = one.failures + other.failures + (isWholeB ? one.others + other.others : 0)
  let made = 0
  makeResult(from, into, result, (put) => {
    failures += overlay(
      shapes,
      kind,
      [one.all, other.all],
      thin,
      (wkb, a, b) => {
        // A place of −1 finds no key and becomes null: what is left of the second dataset alone
        // gives null and its key. The list is cut to the number of sources, so a clip passes one
        // key.
        const keys = [one.keys[a] ?? null, other.keys[b] ?? null]
        if (put(wkb, keys.slice(0, result.sources.length))) made++
        else failures++
      },
      (share) => tell(readShare + share * (1 - readShare)),
    )
  })
  if (!made) throw new DataError('BadValue', `${over.name} leaves nothing of ${source.name}`)
  if (failures) leaveOut(failures)
  return [name]
}

/** Everything that can be read of a dataset, or only its regions, with the keys. */
function readAll(
  shapes: Shapes,
  from: DataFile,
  table: Table,
  isRegions: boolean,
  lay?: ((geometry: Geometry) => Geometry) | null,
) {
  const [key, shape] = [table.key, table.geometry!].map(quoteName)
  const [keys, all]: [number[], number[]] = [[], []]
  let [failures, others] = [0, 0]
  const sql = `SELECT ${key}, ${shape} FROM ${quoteName(table.name)} WHERE ${shape} IS NOT NULL`
  from.db.each(sql, [], (row) => {
    const read = shapes.readStored(row.bytes(1), lay ?? undefined)
    if (!read) failures++
    else if (isRegions && shapes.native.GEOSGeom_getDimensions(read) !== 2) {
      others++
      shapes.free(read)
    } else {
      // Both lists grow together, since a place in one must find its partner in the other. Skipped
      // rows enter neither.
      keys.push(row.number(0))
      all.push(read)
    }
  })
  // A dataset without any shapes passes and gives empty lists; the error is for one whose readable
  // shapes are all of another kind.
  if (others && !all.length) throw new DataError('WrongKind', `${table.name} holds no regions`)
  return { keys, all, failures, others }
}
