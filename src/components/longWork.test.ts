/*
 * Runs long work against a `Loading` that merely records what it is told, once stopped by the user
 * and once failing by itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import type { LoadingOptions } from './Loading'
import { longWork, type WorkSigns } from './longWork'

/**
 * Undefined while nothing is shown.
 */
let shown: { text?: string; cancel?: () => void } | undefined
GLOBAL.Loading = {
  setLoading(visible: boolean, text?: string, options: LoadingOptions = {}) {
    shown = visible ? { text, cancel: options.onCancel } : undefined
  },
}
// However the work ended, the sign must be gone afterwards.
afterEach(() => expect(shown).toBeUndefined())

/**
 * Never resolves: only an abort ends it, by rejecting. The first test thus proves that this
 * rejection is turned into undefined.
 */
const untilStopped = ({ signal }: WorkSigns) =>
  new Promise<true>((_, reject) => signal.addEventListener('abort', () => reject(new Error('Stopped'))))

test('long work says how far it is, and whoever stops it hears of no failure', async () => {
  const work = longWork('Cutting', (signs) => {
    // Expected as 25%: the fraction is cut, not rounded up.
    signs.onProgress(0.255)
    return untilStopped(signs)
  })
  await vi.waitFor(() => expect(shown?.text).toBe('Cutting 25%'))
  shown?.cancel?.()
  expect(await work).toBeUndefined()
})

test('what fails by itself is a failure', async () => {
  await expect(longWork('Cutting', () => Promise.reject(new Error('No room')))).rejects.toThrow('No room')
})
