/**
 * Files of the device as the worker for other formats opens them. It writes into its own folder alone, which is cleared
 * away by whoever asked for the work.
 */
import { openHandle } from '@/platform/files/openHandle'
import type { DataHandle } from '../storage/DataHandle'
import type { FreeFile } from './LibraryFolder'

async function fileAt(path: string, create = false): Promise<FileSystemFileHandle> {
  const parts = path.split('/').filter((part) => part !== '')
  const name = parts.pop()!
  let folder = await navigator.storage.getDirectory()
  for (const part of parts) folder = await folder.getDirectoryHandle(part)
  return folder.getFileHandle(name, { create })
}

/** Opens a file of this work again, or begins it. */
export async function openFile(path: string, create = false): Promise<DataHandle> {
  return openHandle(path, await fileAt(path, create))
}

/** Opens a file that others may read meanwhile. */
export async function openToRead(path: string): Promise<DataHandle> {
  return openHandle(path, await fileAt(path), { mode: 'read-only' })
}

export async function contentOf(path: string): Promise<Blob> {
  return (await fileAt(path)).getFile()
}

/** New empty files, numbered from `first` on. */
export function freeFiles(folder: string, first: number, count: number): Promise<FreeFile[]> {
  return Promise.all(
    Array.from({ length: count }, async (_, number) => {
      const path = `${folder}/${first + number}`
      return { path, handle: await openHandle<DataHandle>(path, await fileAt(path, true)) }
    }),
  )
}
