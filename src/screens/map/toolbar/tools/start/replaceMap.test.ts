/*
 * Checks that `replaceMap` rejects whether opening the next map throws or merely answers `false`.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { replaceMap } from './replaceMap'

test.each<[string, () => unknown]>([
  ['is damaged', () => Promise.reject(new Error('damaged'))],
  ['has gone', () => false],
])('the open map stays when the next one %s', async (_, openMapName) => {
  const calls = fakeService('OMap', { openMapName })
  const next = { name: 'Quay', path: '/Quorvi/User/Customer/Data/Map/Quay.xml' }
  await expect(replaceMap(next)).rejects.toThrow()
  // Opening must be the sole engine call: one more would mean the open map had been touched.
  expect(calls.map(([operation]) => operation)).toEqual(['openMapName'])
})
