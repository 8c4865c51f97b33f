/*
 * Follows one part through a failed load and the loads after it, with a flag in place of the
 * network.
 */
import { expect, test } from 'vitest'
import { loadOnce } from './loadOnce'

test('a part that could not be loaded is tried again, and then kept', async () => {
  let network = false
  const part = loadOnce(async () => {
    if (!network) throw new Error('no network')
    return {}
  })
  await expect(part()).rejects.toThrow('no network')
  network = true
  // Every load makes a new object, so `toBe` holds only if both calls share one load.
  expect(await part()).toBe(await part())
})
