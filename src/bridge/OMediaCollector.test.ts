/*
 * Checks that a single listener hears of photo taps, even when it is replaced or removed and set
 * again, and that calls with missing arguments answer without reaching the engine. The fake
 * service records its calls, so the second test can compare the exact arguments after defaults are
 * filled in.
 */
import { expect, test } from 'vitest'
import { EventConst } from '@/engine/codes/EventConst'
import type { MediaInfo } from '@/engine/services/OMediaCollector'
import { events } from './events'
import { fakeService } from './fakeService'
import { OMediaCollector } from './OMediaCollector'

test('only the last listener hears of taps on photos, also after a pause', () => {
  const heard: string[] = []
  const tap = () => events.emit(EventConst.MEDIA_CAPTURE_TAP_ACTION, {} as MediaInfo)
  for (const name of ['first', 'second']) OMediaCollector.setCalloutTapListener(() => void heard.push(name))
  tap()
  OMediaCollector.removeListener()
  // This tap falls between removal and the next listener, so it leaves no entry.
  tap()
  OMediaCollector.setCalloutTapListener(() => void heard.push('third'))
  tap()
  expect(heard).toEqual(['second', 'third'])
})

test('what names nothing never reaches the engine', async () => {
  const calls = fakeService('OMediaCollector', { saveMediaByDataset: () => true, addMedia: () => true })
  const change = [{ name: 'mediaName', value: 'Pump 7' }]
  // Here the id is refused; in the next line the id 0 is valid, but there are no changes to save.
  expect(await OMediaCollector.saveMediaByDataset('Marks', -1, '', change)).toBe(false)
  expect(await OMediaCollector.saveMediaByDataset('Marks', 0, '', [])).toBe(false)
  expect(await OMediaCollector.addMedia()).toBe(false)
  expect(await OMediaCollector.addTour('Visit', [])).toBeUndefined()
  expect(calls).toEqual([])
  expect(await OMediaCollector.saveMediaByDataset('Marks', 0, '', change)).toBe(true)
  await OMediaCollector.addMedia({ datasourceName: 'Label', mediaPaths: [] })
  // The field name has gained its capital, the missing dataset name is filled in, and `addToMap`
  // has become `true`.
  expect(calls).toEqual([
    ['saveMediaByDataset', 'Marks', 0, '', [{ name: 'MediaName', value: 'Pump 7' }], true],
    ['addMedia', { datasourceName: 'Label', datasetName: 'MediaDataset', mediaPaths: [] }, true],
  ])
})
