import { answered } from './answered'

interface Writable {
  write(bytes: Uint8Array, options: { at: number }): number
  close(): void
}

/** What only workers have, and the type library not yet. */
interface Openable<Handle> {
  createSyncAccessHandle(options?: { mode: 'read-only' }): Promise<Handle>
}

/** The browser forgets to answer when the file's own object is cleared away as garbage before the handle is there. */
const awaited = new Set<object>()

/** Opens a file of the browser's private file system for reading and writing in place. */
export async function openHandle<Handle extends Writable>(
  path: string,
  file: FileSystemFileHandle,
  options?: { mode: 'read-only' },
): Promise<Handle> {
  const opening = (file as unknown as Openable<Handle>).createSyncAccessHandle(options)
  awaited.add(file)
  opening.catch(() => {}).then(() => awaited.delete(file))
  try {
    return sayingWhenFull(await answered(path, opening))
  } catch (error) {
    // A handle that comes too late would keep the file from everybody.
    opening.then((late) => late.close()).catch(() => {})
    throw error
  }
}

/**
 * On a device without room Safari says of a write only that the file is in a wrong state, and a private window of Chrome
 * that more was written than there is.
 */
function sayingWhenFull<Handle extends Writable>(handle: Handle): Handle {
  const usual: Handle = Object.getPrototypeOf(handle)
  handle.write = (bytes, options) => {
    try {
      const written = usual.write.call(handle, bytes, options)
      if (written <= bytes.length) return written
    } catch (error) {
      if (!(error instanceof DOMException) || error.name !== 'InvalidStateError') throw error
    }
    throw new DOMException('The device is full', 'QuotaExceededError')
  }
  return handle
}
