/*
 * Drives the cleaning actions directly against a faked engine and looks at the calls it received.
 * The first test follows the choice of two roads up to the split; the second checks that the tool
 * for roads gives up when no dataset can be created.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { GeometryType, type SelectedObject } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { ConstToolType } from '@/constants/ConstToolType'
import { GLOBAL } from '@/utils/GLOBAL'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { roadAction } from '../roads/roadAction'
import { cleaningAction } from './cleaningAction'

const roads = { datasourceName: 'Field', datasetName: 'Roads' }
const road = (id: number, geometryType: SelectedObject['geometryType'] = GeometryType.GEOLINE) =>
  ({ id, geometryType, layerInfo: { path: 'Roads@Field' }, fieldInfo: [] }) as unknown as SelectedObject

/**
 * A recorded call starts with the name of the method, followed by its arguments.
 */
const names = (calls: readonly (readonly unknown[])[]) => calls.map(([name]) => name)

// The actions read their target dataset and their notes from shared state, so both are set again
// before each test.
beforeEach(() => {
  GLOBAL.INCREMENT_DATA = roads
  ToolbarDispatcher.setData({ actions: cleaningAction })
})

test('only lines are cleaned up, and nothing is sent before both are chosen', async () => {
  const calls = fakeService('OMap')
  ToolbarDispatcher.setParams({ type: ConstToolType.MAP_TOPO_SPLIT_LINE })
  await cleaningAction.geometrySelected(road(7, GeometryType.GEOREGION))
  await cleaningAction.geometrySelected(road(1))
  // Touching road 1 again doesn't make it the second road, so the confirmation that follows must
  // send nothing.
  await cleaningAction.geometrySelected(road(1))
  await cleaningAction.editConfirm()
  expect(names(calls)).not.toContain('lineSplitByLine')
  await cleaningAction.geometrySelected(road(2))
  await cleaningAction.editConfirm()
  // Now roads 1 and 2 are noted, and the call carries the names of the dataset beside the two ids.
  expect(calls).toContainEqual(['lineSplitByLine', { id1: 1, id2: 2, ...roads }])
})

test('without a dataset for roads the map is as it was before', async () => {
  const calls = fakeService('OMap', { createDefaultDataset: () => Promise.reject(new Error('No room')) })
  const [existFullMap, setToolbarVisible] = [vi.fn(), vi.fn()]
  ToolbarDispatcher.setParams({ existFullMap, setToolbarVisible })
  await roadAction.begin()
  expect(existFullMap).toHaveBeenCalled()
  expect(setToolbarVisible).not.toHaveBeenCalled()
  expect(names(calls)).not.toContain('setLayerSelectable')
})
