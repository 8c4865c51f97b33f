/*
 * Checks that a group gives way to its layers, and that a hidden one is dropped whole.
 */
import { expect, test, vi } from 'vitest'
import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { dataLayers } from './dataLayers'

test('what a hidden group holds is not wanted either', async () => {
  const layer = (name: string, isVisible: boolean, type: string | number = 1) =>
    ({ name, path: name, isVisible, type }) as LayerRecord
  // Answers for each group that is asked, so "Old pipes" would turn up if the hidden one were
  // opened.
  vi.spyOn(OMap, 'getLayersByGroupPath').mockImplementation(async (path) => [layer(`${path} pipes`, true)])
  const all = [layer('Old', false, 'layerGroup'), layer('New', true, 'layerGroup'), layer('Wells', true)]
  const found = await dataLayers(all, ({ isVisible }) => isVisible)
  expect(found.map(({ name }) => name)).toEqual(['New pipes', 'Wells'])
})
