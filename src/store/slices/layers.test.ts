/*
 * Runs the layer operations on real stores against a fake engine. The first tests write attribute
 * edits and step back through them, comparing the engine's values with the recorded history. The
 * others change which layers the engine reports and check what becomes of the current layer after
 * each reading.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { createAppStore } from '../createAppStore'
import { getLayers, setAttributeHistory, setCurrentLayer, setLayerAttributes } from './layers'

/** What the engine holds, by "OvID=…". It refuses what `refuses` says. */
let values: Record<string, unknown>
let refuses: (value: unknown) => boolean
beforeEach(() => {
  values = { a: 0, b: 0 }
  refuses = () => false
  vi.spyOn(console, 'warn').mockReturnValue()
  fakeService('OMap', {
    async setLayerFieldInfo(_layer: string, [cell]: [{ value: unknown }], { filter }: { filter: string }) {
      // Answering only after a timer leaves a gap in which a second operation could cut in.
      await new Promise((resolve) => setTimeout(resolve))
      if (refuses(cell.value)) return false
      values[filter] = cell.value
      return true
    },
  })
})

const table = { mapName: 'Harbour', layerPath: 'Hydrants' }
/**
 * The filter is also the key in values. What undo writes back is before, whatever the engine
 * really held.
 */
const edit = (filter: string, value: number, before = 0) => ({
  ...table,
  fieldInfo: [{ name: 'flow', value }],
  prevData: [{ name: 'flow', value: before }],
  params: { filter, cursorType: 2 },
})

test('a refused edit is no success and can not be undone', async () => {
  const { dispatch } = createAppStore().store
  refuses = (value) => value === 99
  // Edit a is written and recorded although b is refused, so exactly one step can be undone.
  expect(await dispatch(setLayerAttributes([edit('a', 1), edit('b', 99)]))).toBe(false)
  expect(await dispatch(setAttributeHistory(table))).toMatchObject({ result: true, msg: '成功' })
  expect(values).toEqual({ a: 0, b: 0 })
  expect(await dispatch(setAttributeHistory(table))).toEqual({
    result: false,
    msg: 'There is nothing to undo.',
  })
})

test('a revert that can only be written in part changes nothing', async () => {
  const { dispatch, getState } = createAppStore().store
  await dispatch(setLayerAttributes([edit('a', 1, 5), edit('b', 2, 99)]))
  const before = getState().layers.attributesHistory
  // The revert has to write 5 and 99, and only 5 is refused. If 99 went in first, it must be put
  // back to 2.
  refuses = (value) => value === 5
  expect(await dispatch(setAttributeHistory({ ...table, type: 'revert' }))).toMatchObject({ result: false })
  expect(values).toEqual({ a: 1, b: 2 })
  expect(getState().layers.attributesHistory).toEqual(before)
})

test('an edit made while an undo still runs is not lost', async () => {
  const { dispatch } = createAppStore().store
  await dispatch(setLayerAttributes([edit('a', 1)]))
  // Both start without waiting. Unless they were queued, the undo would store a history copied
  // before b was recorded, and b could no longer be undone.
  await Promise.all([dispatch(setAttributeHistory(table)), dispatch(setLayerAttributes([edit('b', 2)]))])
  expect(values).toEqual({ a: 0, b: 2 })
  expect(await dispatch(setAttributeHistory(table))).toMatchObject({ result: true })
  expect(values).toEqual({ a: 0, b: 0 })
})

// Roads is found at the top, Works/Pipes by asking its group. Works/Wires is unknown to the group
// and Theme has none, so both leave no current layer.
test.each([
  ['Roads', 'Streets'],
  ['Works/Pipes', 'Mains'],
  ['Works/Wires', undefined],
  ['Theme', undefined],
])('the current layer %s is %s once the layers are read anew', async (path, caption) => {
  fakeService('OMap', {
    getLayersByType: () => [{ path: 'Works' }, { path: 'Roads', caption: 'Streets' }],
    getLayersByGroupPath: () => [{ path: 'Works/Pipes', caption: 'Mains' }],
  })
  const { dispatch, getState } = createAppStore().store
  await dispatch(setCurrentLayer({ path, caption: path.replace(/.*\//, '') }))
  await dispatch(getLayers())
  expect(getState().layers.currentLayer.caption).toBe(caption)
})

test('the current layer is that again once undo brings it back, unless another one was chosen', async () => {
  let shown = ['Roads', 'Wells']
  fakeService('OMap', { getLayersByType: () => shown.map((path) => ({ path })) })
  const { dispatch, getState } = createAppStore().store
  const current = () => getState().layers.currentLayer.path
  await dispatch(setCurrentLayer({ path: 'Roads' }))
  const afterReading = async (...paths: string[]) => {
    shown = paths
    await dispatch(getLayers())
    return current()
  }
  expect(await afterReading('Wells')).toBeUndefined()
  expect(await afterReading('Roads', 'Wells')).toBe('Roads')
  await afterReading('Wells')
  // Choosing Wells drops the remembered Roads, so the return of Roads changes nothing.
  await dispatch(setCurrentLayer({ path: 'Wells' }))
  expect(await afterReading('Roads', 'Wells')).toBe('Wells')
  expect(await afterReading('Roads')).toBeUndefined()
})

test('a thematic layer that is current as before was not chosen anew', async () => {
  // Each reading builds a new themeFields list, so comparing by identity would take the layer for
  // a changed one.
  fakeService('OMap', { getLayersByType: () => [{ path: 'Blocks', themeFields: ['population'] }] })
  const { dispatch, getState } = createAppStore().store
  await dispatch(getLayers({ currentLayerIndex: 0 }))
  const first = getState().layers.currentLayer
  await dispatch(getLayers())
  // toBe matters here: an equal copy would look like a new choice by the user.
  expect(getState().layers.currentLayer).toBe(first)
})
