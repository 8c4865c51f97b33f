/** Gives datasets another coordinate system: with their objects taken there, or left where their numbers say. */
import { isGeographic, isPlaced, transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { systemId } from './defineDataset'
import { united } from './geopackage/geometryBlob'
import { movedShape } from './geopackage/movedShape'
import { inSystem } from './geopackage/wellKnown'
import { noteMove } from './movedBy'
import { quoteName } from './quoteName'
import { describeRaster, isRaster } from './raster/describeRaster'
import type { Database } from './storage/Database'
import { refuseView, type Table } from './Table'

/** A system that also says by what way data come there. */
export interface Goal {
  crs: CoordinateSystem
  /** When it isn't the usual one between two systems. */
  way?: Way
  onShape?: () => void
}
type Way = (position: Position) => Position

const nowhere = [Number.NaN, Number.NaN]

/**
 * The way of a dataset's positions. What is no latitude goes nowhere: a map may show it at its edge, but here it would
 * stay there for good.
 */
function wayOf({ name, crs }: Table, to: CoordinateSystem): Way {
  if (!isPlaced(crs)) throw new DataError('Unplaced', `Nobody knows where ${name} lies`)
  const way = transformer(crs, to)
  if (!way) return (position) => position
  return isGeographic(crs) ? (position) => (Math.abs(position[1]!) > 90 ? nowhere : way(position)) : way
}

/**
 * Teaches a file the function `moved_shape`, which takes shapes of a dataset to another system. Answers how to ask how
 * far they have reached.
 */
export function teachMoving(db: Database, table: Table, goal: Goal): () => Bounds | null {
  const { crs, way = wayOf(table, crs), onShape } = goal
  const srsId = systemId(db, crs)
  let reach: Bounds | null = null
  db.define('moved_shape', (stored) => {
    if (!(stored instanceof Uint8Array)) return null
    const { shape, bounds } = movedShape(stored, srsId, way)
    if (bounds) reach = united(reach, bounds)
    onShape?.()
    return shape
  })
  return () => reach
}

/** Says in which system a dataset has been all along. */
export function setSystem(file: DataFile, table: Table, crs: CoordinateSystem): void {
  const { name, geometry } = table
  refuseView(table)
  file.reshape(name, (db) => {
    const srsId = systemId(db, crs)
    if (isRaster(table)) {
      for (const band of describeRaster(db, table).tables) noteSystem(db, band, srsId)
      return
    }
    if (!geometry) throw new DataError('WrongKind', `${name} holds no shapes`)
    const column = quoteName(geometry)
    db.define('in_this_file', (shape) => (shape instanceof Uint8Array ? inSystem(shape, srsId) : null))
    db.run(`UPDATE ${quoteName(name)} SET ${column} = in_this_file(${column}) WHERE ${column} IS NOT NULL`)
    noteSystem(db, name, srsId)
  })
}

/** Every place in a file that names the system of a table. */
function noteSystem(db: Database, table: string, srsId: number): void {
  const known = db.rows("SELECT name FROM sqlite_master WHERE type = 'table'").flat()
  for (const place of ['gpkg_contents', 'gpkg_geometry_columns', 'gpkg_tile_matrix_set'])
    if (known.includes(place)) db.run(`UPDATE ${place} SET srs_id = ? WHERE table_name = ?`, [srsId, table])
}

/** Gives all objects the shapes that they have in a copy of their dataset, which lies elsewhere. */
export function takeShapes(
  file: DataFile,
  table: Table,
  source: DataFile,
  copy: Table,
  movedBy?: string,
): void {
  const { name, key, geometry } = table
  if (!geometry || !copy.geometry) throw new DataError('WrongKind', `${name} holds no shapes`)
  refuseView(table)
  file.db.run('ATTACH ? AS source', [source.db.name])
  try {
    file.reshape(name, (db) => {
      const srsId = systemId(db, copy.crs)
      db.define('in_this_file', (shape) => (shape instanceof Uint8Array ? inSystem(shape, srsId) : null))
      const [own, shape] = [geometry, copy.geometry!].map(quoteName)
      db.run(
        `UPDATE main.${quoteName(name)} AS own SET ${own} = in_this_file(copy.${shape})
         FROM source.${quoteName(copy.name)} AS copy WHERE copy.${quoteName(copy.key)} = own.${quoteName(key)}`,
      )
      noteSystem(db, name, srsId)
      db.run(
        `UPDATE main.gpkg_contents SET (min_x, min_y, max_x, max_y) =
           (SELECT min_x, min_y, max_x, max_y FROM source.gpkg_contents WHERE table_name = ?)
         WHERE table_name = ?`,
        [copy.name, name],
      )
      if (movedBy) noteMove(db, name, movedBy)
    })
  } finally {
    file.db.run('DETACH source')
  }
}
