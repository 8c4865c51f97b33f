/*
 * Checks that a found position stands for the user's yes on iOS alone, while the faked permission
 * stays at "prompt". The order counts: `position.current()` fills what the module remembers, so
 * the last two checks differ in nothing but `platform.os`.
 */
import { expect, test, vi } from 'vitest'
import { platform } from './platform'
import { isPositionAllowed, position } from './position'

test('after its first position an iPad gives more without a question, though it says otherwise', async () => {
  const reading = { coords: { longitude: 10, latitude: 50, accuracy: 5 }, timestamp: 0 }
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state: 'prompt' }) },
    geolocation: { getCurrentPosition: (tell: (found: object) => void) => tell(reading) },
  })
  platform.os = 'ios'
  expect(await isPositionAllowed()).toBe(false)
  await position.current()
  expect(await isPositionAllowed()).toBe(true)
  platform.os = 'android'
  expect(await isPositionAllowed()).toBe(false)
})
