/*
 * Gives openHandle a fake handle whose writes throw InvalidStateError, and expects the caller to
 * see QuotaExceededError.
 */
import { expect, test } from 'vitest'
import { openHandle } from './openHandle'

test('a write for which Safari finds no room fails as it does elsewhere', async () => {
  class Handle {
    /**
     * It must sit on the prototype, where openHandle looks up the write that it wraps.
     */
    write(): number {
      throw new DOMException('Failed to write to file', 'InvalidStateError')
    }
    close() {}
  }
  const file = { createSyncAccessHandle: async () => new Handle() } as unknown as FileSystemFileHandle
  const opened = await openHandle<Handle>('/map.pqb', file)
  expect(() => opened.write()).toThrow(expect.objectContaining({ name: 'QuotaExceededError' }))
})
