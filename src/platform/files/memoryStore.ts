/*
 * Keeps a tree of folders and files in one Map from full path to content and time, and serves it
 * through the methods of a FileStore. The small functions in front of the returned object do the
 * lookups and throw 'not-found', and the methods lean on them for that. Paths are compared as
 * plain text, so callers must pass them in the form that cleanPath gives.
 */
import { FileError } from './FileError'
import type { FileStatus, FileStore } from './FileStore'
import { isInside, lastName, parentFolder } from './path'

type Kept = Uint8Array | 'folder'

/** Files kept in memory, for tests. `room` is the number of bytes that fit. */
export function memoryStore(room = Number.POSITIVE_INFINITY): FileStore {
  const kept = new Map<string, { content: Kept; mtime: number }>([['/', { content: 'folder', mtime: 0 }]])

  const used = () =>
    [...kept.values()].reduce((sum, { content }) => sum + (content === 'folder' ? 0 : content.length), 0)
  const fileAt = (path: string): Uint8Array => {
    const content = kept.get(path)?.content
    if (content instanceof Uint8Array) return content
    throw new FileError('not-found', `There is no file ${path}`)
  }
  const needFolder = (path: string) => {
    if (kept.get(path)?.content !== 'folder') throw new FileError('not-found', `There is no folder ${path}`)
  }

  return {
    status: async (path): Promise<FileStatus | undefined> => {
      const entry = kept.get(path)
      if (!entry) return undefined
      const isDirectory = entry.content === 'folder'
      return { isDirectory, size: isDirectory ? 0 : entry.content.length, mtime: entry.mtime }
    },
    names: async (folder) => {
      needFolder(folder)
      // The top has to be left out, since parentFolder('/') is '/' and it would be listed as a
      // child of itself.
      return [...kept.keys()].filter((path) => path !== '/' && parentFolder(path) === folder).map(lastName)
    },
    createFolder: async (path) => {
      for (let folder = path; folder !== '/'; folder = parentFolder(folder)) {
        if (!kept.has(folder)) kept.set(folder, { content: 'folder', mtime: 0 })
        needFolder(folder)
      }
    },
    content: async (path) => new Blob([fileAt(path) as Uint8Array<ArrayBuffer>]),
    write: async (path, at) => {
      needFolder(parentFolder(path))
      const before = at === 'end' && kept.has(path) ? fileAt(path) : new Uint8Array()
      kept.set(path, { content: before, mtime: Date.now() })
      return {
        write: async (bytes) => {
          // What the file already holds is part of used(), so just the new block is added: with
          // room for 10 bytes and 8 kept, a block of 2 fits and one of 3 fails before anything
          // changes.
          if (used() + bytes.length > room) throw new FileError('no-room', 'The device is full')
          const now = fileAt(path)
          const next = new Uint8Array(now.length + bytes.length)
          next.set(now)
          next.set(bytes, now.length)
          kept.set(path, { content: next, mtime: Date.now() })
        },
        close: async () => {},
      }
    },
    moveFile: async (from, to) => {
      const moved = { content: fileAt(from), mtime: kept.get(from)!.mtime }
      needFolder(parentFolder(to))
      // Deleting comes first, so that a file moved onto its own path survives.
      kept.delete(from)
      kept.set(to, moved)
    },
    remove: async (path) => {
      for (const other of [...kept.keys()]) if (other !== '/' && isInside(other, path)) kept.delete(other)
    },
    space: async () => ({ used: used(), total: room }),
  }
}
