/*
 * Checks how matching a picture's colours copes with results that arrive before the toolbar has
 * opened, and how adjustments are named. The engine, the album and the toolbar are replaced, so
 * the test decides the order of events.
 */
import { expect, test, vi } from 'vitest'
import { EventConst, FixColorMode } from '@/bridge/EngineBridge'
import { events } from '@/bridge/events'
import { fakeService } from '@/bridge/fakeService'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { MatchPictureUtil, matchPictureStyle } from './pictureColors'

vi.mock('@/components', () => ({
  // Answers at once with one picture, as if the user had already chosen.
  getAlbum: ({ callback }: { callback(items: { uri: string }[]): void }) => callback([{ uri: 'sunset.png' }]),
}))

test.each([
  ['stay, also when they come before the tool is there', true, []],
  ['go when the tool was left meanwhile', false, [true]],
])('the colours of a picture %s', async (_, opens, givenBack) => {
  const calls = fakeService('OMap')
  let ready = () => {}
  const opening = new Promise<void>((resolve) => {
    ready = resolve
  })
  ToolbarDispatcher.setParams({
    type: 'MAP_TOOLS',
    async setToolbarVisible(_show, type) {
      // Holds the toolbar back until ready is called. If the tool was left, its code is never
      // entered and the type stays 'MAP_TOOLS'.
      await opening
      if (opens) ToolbarDispatcher.addParams({ type })
    },
  })
  matchPictureStyle()
  // The result comes while the toolbar is still waiting, which is the order under test.
  events.emit(EventConst.MATCH_IMAGE_RESULT, { result: true })
  // A timer runs after the pending promises, so whatever can proceed has done so before ready is
  // called.
  await new Promise((resolve) => setTimeout(resolve))
  ready()
  await new Promise((resolve) => setTimeout(resolve))
  // Collects the arguments of the resets: an empty list means the colours were kept, [true] a
  // single reset.
  expect(calls.flatMap(([name, ...args]) => (name === 'resetMapFixColorsModeValue' ? args : []))).toEqual(
    givenBack,
  )
})

test('an adjustment is known by its titles', () => {
  const { getMatchPictureMode, getMatchPictureTip } = MatchPictureUtil
  expect(getMatchPictureMode(['Line', 'Saturation'])).toBe(FixColorMode.FCM_LS)
  expect(getMatchPictureMode(['Line', 'Size'])).toBeUndefined()
  // The fraction is cut off towards zero: -12.7 gives -12, where rounding down would give -13.
  expect(getMatchPictureTip(['Line', 'Saturation'], -12.7)).toBe('Saturation     -12%')
  expect(getMatchPictureTip(['Line', 'Size'], 3)).toBe('')
})
