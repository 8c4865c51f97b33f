/** A dataset that was moved in its place keeps by what, so that the same is never done to it twice. */
import type { Database } from './storage/Database'

const known = "SELECT 1 FROM sqlite_master WHERE name = 'gpkgext_quorvi_registered'"

/** Empty for one that still lies where it came from. */
export function movedBy(db: Database, dataset: string): string {
  if (!db.value(known)) return ''
  return String(db.value('SELECT points FROM gpkgext_quorvi_registered WHERE dataset = ?', [dataset]) ?? '')
}

/** Runs within the caller's transaction. */
export function noteMove(db: Database, dataset: string, points: string): void {
  db.script(`
    CREATE TABLE IF NOT EXISTS main.gpkgext_quorvi_registered (
      dataset TEXT NOT NULL PRIMARY KEY,
      points TEXT NOT NULL
    );
    INSERT OR IGNORE INTO main.gpkg_extensions VALUES
      ('gpkgext_quorvi_registered', 'points', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write');
  `)
  db.run('INSERT OR REPLACE INTO main.gpkgext_quorvi_registered VALUES (?, ?)', [dataset, points])
}
