import { expect, test, vi } from 'vitest'
import { EventConst } from '@/bridge/EngineBridge'
import { events } from '@/bridge/events'
import { fakeService } from '@/bridge/fakeService'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { matchPictureStyle } from './pictureColors'

vi.mock('@/components', () => ({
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
      await opening
      if (opens) ToolbarDispatcher.addParams({ type })
    },
  })
  matchPictureStyle()
  events.emit(EventConst.MATCH_IMAGE_RESULT, { result: true })
  await new Promise((resolve) => setTimeout(resolve))
  ready()
  await new Promise((resolve) => setTimeout(resolve))
  expect(calls.flatMap(([name, ...args]) => (name === 'resetMapFixColorsModeValue' ? args : []))).toEqual(
    givenBack,
  )
})
