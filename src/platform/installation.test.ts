/*
 * Checks how often the application tries to register its service worker while every call fails,
 * using fake time and stubbed browser globals.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { installation, keepOnDevice } from './installation'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

test('a host that is out of reach all day is asked soon at first, and then seldom', async () => {
  vi.useFakeTimers()
  vi.stubEnv('PROD', true)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const register = vi.fn(() => Promise.reject(new Error('No host')))
  vi.stubGlobal('fetch', () => Promise.reject(new Error('No host')))
  vi.stubGlobal('location', { protocol: 'https:' })
  vi.stubGlobal('navigator', { onLine: true, serviceWorker: { register, addEventListener() {} } })
  vi.stubGlobal('document', { addEventListener() {} })
  vi.stubGlobal('addEventListener', () => {})

  keepOnDevice()
  await vi.advanceTimersByTimeAsync(60_000)
  // Tries come at 0, 10 and 30 seconds, the next at 70.
  expect(register.mock.calls.length).toBeGreaterThan(2)
  expect(installation.current().fault).toBe('broken')
  await vi.advanceTimersByTimeAsync(10 * 3_600_000)
  // Pauses double up to ten minutes, which makes about 66 tries; a steady ten seconds would make
  // thousands.
  expect(register.mock.calls.length).toBeLessThan(80)
})
