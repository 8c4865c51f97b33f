import { FileError } from './FileError'
import { files } from './files'

export interface FileAddress {
  readonly address: string
  /** Call it once when the picture, video or page has gone. */
  release(): void
}

const given = new Map<string, { address: string; users: number }>()

/**
 * An address by which a picture, a video or a page can load a file of the device. A page loaded this way counts
 * as ours: show one that came from outside only in a frame with `sandbox` and without "allow-same-origin".
 */
export async function fileAddress(path: string): Promise<FileAddress> {
  const entry = await files.entry(path)
  if (!entry || entry.isDirectory) throw new FileError('not-found', `There is no file ${path}`)
  const key = `${entry.mtime} ${entry.size} ${entry.path}`
  const content = given.has(key) ? undefined : await files.content(entry.path)
  const shared = given.get(key) ?? { address: URL.createObjectURL(content!), users: 0 }
  given.set(key, shared)
  shared.users++
  return {
    address: shared.address,
    release() {
      if (--shared.users > 0) return
      given.delete(key)
      URL.revokeObjectURL(shared.address)
    },
  }
}
