/*
 * Turns a registration by control points into the goal of a move: the target reference system and
 * the way there. For a move in place it first compares the points with those noted in the data
 * file, so that the same ones are not applied twice. The note is written only when the goal's
 * `also` is called, so asking for a goal changes nothing.
 */
import { DatasetType } from '../codes/DatasetType'
import { TransformationMode } from '../codes/TransformationMode'
import { type Registration, wayBy } from '../registration/Registration'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import type { Goal } from './moveDataset'
import type { Database } from './storage/Database'
import type { Table } from './Table'

/** What leaves upright shapes upright: symbols and texts of their own would no longer fit otherwise. */
const upright: number[] = [TransformationMode.OFFSET, TransformationMode.RECTANGLE]

/** How control points move a dataset; null when they have moved it in its place before. */
export function registeringOf(
  { db }: DataFile,
  table: Table,
  registration: Registration,
  inPlace: boolean,
): Goal | null {
  const { name, kind, crs } = table
  if (kind === DatasetType.CAD && !upright.includes(registration.mode))
    throw new DataError('WrongKind', `${name} can only be moved, or fitted into a rectangle`)
  const goal = { crs: registration.to, way: wayBy(registration, crs) }
  if (!inPlace) return goal
  const { mode, pairs } = registration
  // Compared as text, so the same pairs in another order count as new points.
  const points = JSON.stringify([mode, pairs])
  if (pointsOf(db, name) === points) return null
  return { ...goal, also: () => notePoints(db, name, points) }
}

function pointsOf(db: Database, dataset: string): unknown {
  // The table appears with the first note; selecting from it earlier would fail. The result is
  // then undefined, which equals no text.
  const isKnown = db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkgext_quorvi_registered'")
  return isKnown && db.value('SELECT points FROM gpkgext_quorvi_registered WHERE dataset = ?', [dataset])
}

function notePoints(db: Database, dataset: string, points: string): void {
  db.script(`
    CREATE TABLE IF NOT EXISTS gpkgext_quorvi_registered (
      dataset TEXT NOT NULL PRIMARY KEY,
      points TEXT NOT NULL
    );
    INSERT OR IGNORE INTO gpkg_extensions VALUES
      ('gpkgext_quorvi_registered', 'points', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write');
  `)
  // One row for each dataset, so only the latest points are remembered: after A and then B, A
  // moves the dataset again.
  db.run('INSERT OR REPLACE INTO gpkgext_quorvi_registered VALUES (?, ?)', [dataset, points])
}
