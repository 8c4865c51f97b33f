import { answered } from './answered'
import { FileError, type FileErrorCode } from './FileError'
import type { FileStore } from './FileStore'
import { openHandle } from './openHandle'
import { isInside, lastName, parentFolder } from './path'

/** What only workers have, or browsers but not yet the type library. */
interface SyncHandle {
  getSize(): number
  truncate(size: number): void
  write(bytes: Uint8Array, options: { at: number }): number
  flush(): void
  close(): void
}
interface FileHandle extends FileSystemFileHandle {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
}

/** How long, in ms, a new tab waits for the worker of a tab that is just closing. */
const timeToClose = 5000

/** The browser's private file system. Writing works only inside a worker, and in one worker at a time. */
export function opfsStore(): FileStore {
  let opening: Promise<FileSystemDirectoryHandle> | undefined

  const top = () => {
    opening ??= open().catch((error) => {
      opening = undefined
      throw error
    })
    return opening
  }
  /** Folders found before: walking down from the top costs more than writing a small file. */
  const known = new Map<string, FileSystemDirectoryHandle>()
  const folderAt = async (path: string, create = false): Promise<FileSystemDirectoryHandle> => {
    if (path === '/') return top()
    const found =
      known.get(path) ??
      (await (await folderAt(parentFolder(path), create)).getDirectoryHandle(lastName(path), { create }))
    known.set(path, found)
    return found
  }
  const fileAt = async (path: string, create = false) =>
    (await (await folderAt(parentFolder(path))).getFileHandle(lastName(path), { create })) as FileHandle
  const entryAt = async (path: string) => {
    if (path === '/') return top()
    const folder = await folderAt(parentFolder(path))
    return folder.getFileHandle(lastName(path)).catch((error) => {
      if (error.name !== 'TypeMismatchError') throw error
      return folder.getDirectoryHandle(lastName(path))
    })
  }

  return {
    status: (path) =>
      asked(path, async () => {
        const entry = await entryAt(path)
        if (entry.kind === 'directory') return { isDirectory: true, size: 0, mtime: 0 }
        const { size, lastModified } = await (entry as FileHandle).getFile()
        return { isDirectory: false, size, mtime: lastModified }
      }).catch((error: FileError) => {
        if (error.code !== 'not-found') throw error
        return undefined
      }),
    names: (folder) =>
      asked(folder, async () => {
        const names: string[] = []
        for await (const name of (await folderAt(folder)).keys()) names.push(name)
        return names
      }),
    createFolder: (path) => asked(path, async () => void (await folderAt(path, true))),
    content: (path) => asked(path, async () => (await fileAt(path)).getFile()),
    write: (path, at) =>
      named(path, async () => {
        const file = await openHandle<SyncHandle>(path, await answered(path, fileAt(path, true)))
        if (at === 'start') file.truncate(0)
        let end = file.getSize()
        return {
          write: (bytes) =>
            named(path, async () => {
              const written = file.write(bytes, { at: end })
              end += written
              if (written < bytes.length) throw new FileError('no-room', 'The device is full')
            }),
          close: () =>
            named(path, async () => {
              try {
                file.flush()
              } finally {
                file.close()
              }
            }),
        }
      }),
    moveFile: (from, to) =>
      named(from, async () => {
        const file = await fileAt(from)
        await answered(from, file.move(await folderAt(parentFolder(to)), lastName(to)))
      }),
    remove: (path) =>
      named(path, async () => {
        try {
          await (await folderAt(parentFolder(path))).removeEntry(lastName(path), { recursive: true })
        } finally {
          for (const folder of known.keys()) if (isInside(folder, path)) known.delete(folder)
        }
      }),
    space: async () => {
      const { usage = 0, quota = 0 } = await navigator.storage.estimate()
      return { used: usage, total: quota }
    },
  }
}

/**
 * Opens the file system for this worker alone. A second tab's worker is told that it is busy, and gets it as
 * soon as the first one has ended.
 */
async function open(): Promise<FileSystemDirectoryHandle> {
  const free = await new Promise<() => void>((resolve, reject) => {
    const signal = AbortSignal.timeout(timeToClose)
    navigator.locks
      // Held until this worker ends.
      .request('quorvi-files', { signal }, () => new Promise<void>((release) => resolve(release)))
      .catch(() => reject(new FileError('busy', 'Another tab has the files of this device open')))
  })
  try {
    return await navigator.storage.getDirectory()
  } catch (cause) {
    free()
    throw new FileError('no-storage', 'The browser gives no private file system', { cause })
  }
}

const codes: Record<string, FileErrorCode> = {
  NotFoundError: 'not-found',
  TypeMismatchError: 'not-found',
  QuotaExceededError: 'no-room',
  NoModificationAllowedError: 'busy',
  InvalidStateError: 'busy',
  NotReadableError: 'busy',
}

/** For what takes no time: an answer that is lost becomes a failure. */
const asked = <T>(path: string, work: () => Promise<T>): Promise<T> =>
  named(path, () => answered(path, work()))

/** Says what the browser's failure means, and where it happened. */
async function named<T>(path: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (cause) {
    if (!(cause instanceof Error) || cause instanceof FileError) throw cause
    const code = codes[cause.name]
    throw code ? new FileError(code, `${path}: ${cause.message}`, { cause }) : cause
  }
}
