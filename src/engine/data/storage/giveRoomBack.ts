import type { Database } from './Database'

/** Pages that are given back in one go, and how long, in ms, others may have to wait for that. */
const [pages, longestWait] = [32, 50]

/** Gives back to the device what deleted data have left in a file. True: there is more, for another time. */
export function giveRoomBack(db: Database): boolean {
  const start = performance.now()
  const isLeft = () => Boolean(db.value('PRAGMA freelist_count')) && db.value('PRAGMA auto_vacuum') !== 0
  try {
    while (isLeft()) {
      if (performance.now() - start > longestWait) return true
      db.run(`PRAGMA incremental_vacuum(${pages})`)
    }
  } catch (error) {
    // A device too full for that gets it later.
    console.warn(`Deleted data still take room: ${(error as Error).message}`)
  }
  return false
}
