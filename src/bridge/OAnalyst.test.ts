/*
 * Checks the default that overlays put into their option record, through `clip` with a record
 * lacking `showResult`, one that sets it to false, and none.
 */
import { expect, test } from 'vitest'
import { fakeService } from './fakeService'
import { OAnalyst } from './OAnalyst'

test('an overlay shows its result unless it was told not to', async () => {
  const calls = fakeService('OAnalyst', { clip: () => true })
  const field = (dataset: string) => ({ datasource: 'Field', dataset })
  const given = [{ geoStyle: { LineWidth: 1 } }, { showResult: false }, undefined]
  for (const option of given) await OAnalyst.clip(field('Roads'), field('Town'), field('Cut'), option)
  expect(calls.map((call) => call[4])).toEqual([
    { geoStyle: { LineWidth: 1 }, showResult: true },
    { showResult: false },
    { showResult: true },
  ])
  // The default is written into the caller's own record, not into a copy.
  expect(given[0]).toHaveProperty('showResult', true)
})
