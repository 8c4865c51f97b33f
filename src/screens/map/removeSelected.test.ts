/*
 * Checks what `removeSelected` answers and what stays selected when all layers give way, when one
 * refuses or fails, and when the edit can't be submitted. The engine is faked, while the selection
 * lives in the real store, so each test starts by filling it again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { setSelection, store } from '@/store'
import { removeSelected } from './removeSelected'

const selected = ['Wells', 'Roads', 'Parcels'].map((path) => ({ layerInfo: { path }, ids: [1, 2] }))
const paths = () => store.getState().layers.selection.map(({ layerInfo }) => layerInfo.path)

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // An answer of false from `submit` doesn't stop the deletion; only a rejection does.
  fakeService('OMap', { submit: () => false })
  await store.dispatch(setSelection(selected))
})

test('deleted objects are no longer selected', async () => {
  const calls = fakeService('OCollector', { removeByIds: () => true })
  expect(await removeSelected()).toBe(true)
  expect(calls).toHaveLength(3)
  expect(paths()).toEqual([])
})

test.each<[string, () => unknown]>([
  ['refuses', () => false],
  [
    'fails',
    () => {
      throw new Error('locked')
    },
  ],
])('when a layer %s, only what is still there stays selected', async (_, answer) => {
  const calls = fakeService('OCollector', {
    removeByIds: (_ids: number[], path: string) => (path === 'Roads' ? answer() : true),
  })
  expect(await removeSelected()).toBe(false)
  // Wells goes, Roads doesn't, and the loop ends there: Parcels is never asked, so two calls are
  // made and the selection is cut from index 1 on.
  expect(calls).toHaveLength(2)
  expect(paths()).toEqual(['Roads', 'Parcels'])
})

test('while an edit cannot be written, nothing is deleted', async () => {
  // The rejection comes before the first layer is touched, so the selection keeps its three
  // entries.
  fakeService('OMap', { submit: () => Promise.reject(new Error('The device is full')) })
  const calls = fakeService('OCollector', { removeByIds: () => true })
  expect(await removeSelected()).toBe(false)
  expect(calls).toEqual([])
  expect(paths()).toHaveLength(3)
})
