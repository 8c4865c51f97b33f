/*
 * Checks what happens when the map's listener calls are repeated: a later gesture or selection
 * listener replaces the earlier one, a legend handler added twice runs once, and a second picture
 * match is ignored while one runs. Each test calls `fakeService` first and then emits events by
 * hand, so it sees what a subscriber would hear. The listener module keeps its state from test to
 * test, and each test works with a different kind of listener.
 */
import { expect, test, vi } from 'vitest'
import { EventConst } from '@/engine/codes/EventConst'
import type { SelectedObject } from '@/engine/selection'
import { events } from '../events'
import { fakeService } from '../fakeService'
import { OMap } from './OMap'

const tap = { screenPoint: { x: 1, y: 2 }, LLPoint: { x: 116, y: 39 } }

test('a later map brings its own gesture handlers, and a tap runs one of them once', () => {
  fakeService('OMap')
  const [first, second, press] = [vi.fn(), vi.fn(), vi.fn()]
  OMap.setGestureDetector({ singleTapHandler: first })
  OMap.setGestureDetector({ singleTapHandler: second, longPressHandler: press })
  events.emit(EventConst.MAP_SINGLE_TAP, tap)
  events.emit(EventConst.MAP_LONG_PRESS, tap)
  expect(first).not.toHaveBeenCalled()
  expect(second.mock.calls).toEqual([[tap]])
  expect(press).toHaveBeenCalledTimes(1)
  OMap.deleteGestureDetector()
  events.emit(EventConst.MAP_SINGLE_TAP, tap)
  expect(second).toHaveBeenCalledTimes(1)
  // Deleting has emptied the table of subscriptions, so this call has to subscribe afresh before
  // the tap can arrive.
  OMap.setGestureDetector({ singleTapHandler: first })
  events.emit(EventConst.MAP_SINGLE_TAP, tap)
  expect(first).toHaveBeenCalledTimes(1)
})

test('selections reach the newest handlers, also when they came before the engine had answered', async () => {
  const calls = fakeService('OMap')
  const [first, second] = [vi.fn(), vi.fn()]
  OMap.addGeometrySelectedListener({ geometrySelected: first })
  OMap.addGeometrySelectedListener({ geometrySelected: second })
  // The subscriptions are made in a callback on the engine's answer, so the microtask queue must
  // run before an event finds anyone listening.
  await Promise.resolve()
  await Promise.resolve()
  events.emit(EventConst.MAP_GEOMETRY_SELECTED, { id: 5 } as SelectedObject)
  expect(first).not.toHaveBeenCalled()
  expect(second).toHaveBeenCalledTimes(1)
  // The second call came while the first answer was pending and only swapped the handlers.
  expect(calls).toEqual([['addGeometrySelectedListener']])
})

test('a legend that subscribes again and again hears of a change once', async () => {
  fakeService('OMap')
  const legendContentChange = vi.fn()
  await OMap.addLegendListener({ legendContentChange })
  await OMap.addLegendListener({ legendContentChange })
  events.emit(EventConst.MAP_LEGEND_CONTENT_CHANGE, [])
  expect(legendContentChange).toHaveBeenCalledTimes(1)
})

test('one picture is matched at a time, and a match that fails leaves the way free for the next', async () => {
  const calls = fakeService('OMap', {
    matchPictureStyle: (path) => path === 'bad' && Promise.reject(new Error()),
  })
  const [failed, ignored, matched] = [vi.fn(), vi.fn(), vi.fn()]
  OMap.matchPictureStyle('bad', failed)
  OMap.matchPictureStyle('second', ignored)
  await vi.waitFor(() => expect(failed).toHaveBeenCalledWith({ result: false }))
  OMap.matchPictureStyle('good', matched)
  events.emit(EventConst.MATCH_IMAGE_RESULT, { result: true })
  events.emit(EventConst.MATCH_IMAGE_RESULT, { result: true })
  expect(matched).toHaveBeenCalledTimes(1)
  expect(ignored).not.toHaveBeenCalled()
  // 'bad' and 'good' reached the engine; 'second' was turned away before the call.
  expect(calls.filter(([name]) => name === 'matchPictureStyle')).toHaveLength(2)
})
