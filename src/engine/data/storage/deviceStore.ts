/*
 * Serves a `DataStore` from the origin private file system. A path is split at its slashes and its
 * folders are walked from the root, and opening, moving and removing build on that walk. Questions
 * about what is there go to `files` instead. Opening creates what is absent, while removing
 * creates nothing.
 */
import type { DeviceFiles } from '@/platform/files/DeviceFiles'
import { openHandle } from '@/platform/files/openHandle'
import { DataError } from '../DataError'
import type { DataHandle, DataStore } from './DataHandle'

interface FileHandle extends FileSystemFileHandle {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
}

const journal = '-journal'

/**
 * The browser's private file system; works only inside a worker. Asking `files` first makes sure that this
 * worker is the one that may write.
 */
export function deviceStore(files: DeviceFiles): DataStore {
  // Empty parts are dropped, so "/a//b.pqb" gives the folder "a" and the name "b.pqb".
  const split = (path: string) => {
    const parts = path.split('/').filter((part) => part !== '')
    return { name: parts.pop() ?? '', folders: parts }
  }
  const folderOf = async (path: string, create = false) => {
    let folder = await navigator.storage.getDirectory()
    for (const part of split(path).folders) folder = await folder.getDirectoryHandle(part, { create })
    return folder
  }
  const fileAt = async (path: string, create = false) =>
    (await (await folderOf(path, create)).getFileHandle(split(path).name, { create })) as FileHandle
  const missing = (error: Error) => {
    if (error.name === 'NotFoundError' || error.name === 'TypeMismatchError') return undefined
    throw error
  }

  return {
    exists: async (path) => (await files.entry(path))?.isDirectory === false,
    open: async (path) => {
      const file = await fileAt(path, true)
      return openHandle<DataHandle>(path, file).catch((cause: Error) => {
        // Safari has the second name for it.
        if (!['NoModificationAllowedError', 'InvalidStateError'].includes(cause.name)) throw cause
        throw new DataError('ReadOnly', `${path} is in use`, { cause })
      })
    },
    remove: async (path) => {
      // The first catch covers an absent folder, the second an absent file. `compact` needs this:
      // after its move the side file is gone, yet is removed again.
      await (await folderOf(path).catch(missing))?.removeEntry(split(path).name).catch(missing)
    },
    unfinished: async (path) => {
      const entry = await files.entry(path)
      // A folder is searched to any depth; for a file only its own journal is looked up.
      const all = entry?.isDirectory ? await files.listDeep(path) : [await files.entry(path + journal)]
      return all.flatMap((each) =>
        each?.path.endsWith(journal) ? [each.path.slice(0, -journal.length)] : [],
      )
    },
    // The source must exist, but folders of the target are made.
    move: async (from, to) => (await fileAt(from)).move(await folderOf(to, true), split(to).name),
  }
}
