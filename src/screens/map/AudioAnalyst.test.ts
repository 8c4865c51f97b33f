/*
 * Sends spoken sentences through `AudioAnalyst.analyst` and gathers what reaches the faked map
 * service, the faked place panel and `back` in one list of texts.
 */
import { expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { GLOBAL } from '@/utils/GLOBAL'
import type { PlacePanel } from '../places/PlacePanel'
import { AudioAnalyst } from './AudioAnalyst'

test.each([
  ['Zoom in', 'zoom 2'],
  ['缩小', 'zoom 0.5'],
  ['close the map', 'back'],
  ['search for the closest bank', 'search bank'],
  ['search restaurant', 'search restaurant'],
  ['search hospitals', 'search hospital'],
  ['search Small Street', 'search small street'],
  ['天地图 放大', 'search 天地图 放大'],
  ['search', undefined],
])('"%s" does one thing', async (spoken, done) => {
  const calls = fakeService('OMap')
  const search = vi.fn(async () => undefined)
  // A search ends at this panel, so the words it receives are those left after the command word
  // was taken off.
  GLOBAL.PoiInfoContainer = { search: search as PlacePanel['search'] } as PlacePanel
  const back = vi.fn()
  AudioAnalyst.analyst(spoken, back)
  const did = [
    ...calls.map(([name, value]) => `${name} ${value}`),
    ...back.mock.calls.map(() => 'back'),
    ...(search.mock.calls as unknown[][]).map(([words]) => `search ${words}`),
  ]
  // The whole list is compared, so a sentence that both zooms and searches fails too. A row
  // without a result expects no call at all.
  expect(did).toEqual(done ? [done] : [])
})
