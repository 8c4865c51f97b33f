/*
 * Presents an open handle as a byte store that keeps count of the size itself, asking the handle
 * for it just once.
 */
import type { DataHandle } from '../storage/DataHandle'
import type { ByteStore } from './CachedFile'

/** A file of the device that this worker alone has open. */
export function deviceBytes(handle: DataHandle): ByteStore {
  let size = handle.getSize()
  let isChanged = false
  return {
    get size() {
      return size
    },
    read: (into, at) => void handle.read(into, { at }),
    write: (bytes, at) => {
      isChanged = true
      if (handle.write(bytes, { at }) < bytes.length)
        throw new DOMException('The device is full', 'QuotaExceededError')
      // Overwriting doesn't lengthen the file: with a size of 100, 10 bytes at 5 leave 100, but at
      // 95 they make it 105.
      size = Math.max(size, at + bytes.length)
    },
    truncate: (to) => {
      handle.truncate(to)
      size = to
    },
    close: () => {
      if (isChanged) handle.flush()
      handle.close()
    },
  }
}
