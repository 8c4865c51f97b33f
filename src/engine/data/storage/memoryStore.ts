import type { DataHandle, DataStore } from './DataHandle'
import { MemoryHandle } from './MemoryHandle'

/** Files that live only as long as this object: for tests, and wherever nothing may stay. */
export function memoryStore(files = new Map<string, DataHandle>()): DataStore {
  return {
    exists: async (path) => files.has(path),
    open: async (path) => {
      const file = files.get(path) ?? new MemoryHandle()
      files.set(path, file)
      return file
    },
    remove: async (path) => void files.delete(path),
    move: async (from, to) => {
      files.set(to, files.get(from)!)
      files.delete(from)
    },
    unfinished: async (path) =>
      [...files.keys()]
        .filter((name) => name.startsWith(path) && name.endsWith('-journal'))
        .map(withoutJournal),
  }
}

const withoutJournal = (path: string) => path.slice(0, -'-journal'.length)
