/*
 * Checks which panel the style tool opens, with a toolbox that only records its calls and a
 * current layer set in the store. The layers carry a `themeType` of 0, since one without it counts
 * as thematic and gets no panel.
 */
import { expect, test, vi } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolBarShell } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { styleModule } from '.'

test.each([
  ['measured values', DatasetType.GRID],
  ['heights', DatasetType.DEM],
])('a grid of %s can be styled', async (_, type) => {
  const setVisible = vi.fn()
  GLOBAL.toolBox = { setVisible, showFullMap: () => {} } as unknown as ToolBarShell
  const layer = { name: 'Relief', path: 'Relief', type, themeType: 0 } as LayerRecord
  await store.dispatch(setCurrentLayer(layer))
  const tool = styleModule()
  await tool.action()
  expect(setVisible).toHaveBeenCalledWith(true, 'GRID_STYLE', expect.anything())
  // Transparency, contrast and brightness, found by the type of the current layer in the store.
  expect(tool.getMenuData?.('GRID_STYLE')).toHaveLength(3)
})

test('the layer is styled that is the current one once the marks are there', async () => {
  const setVisible = vi.fn()
  GLOBAL.toolBox = { setVisible, showFullMap: () => {} } as unknown as ToolBarShell
  const layer = (type: number) => ({ name: 'Late', path: 'Late', type, themeType: 0 }) as LayerRecord
  await store.dispatch(setCurrentLayer(layer(DatasetType.POINT)))
  // Turns the current layer from a point into a grid while the action waits. Had the action read
  // the layer earlier, it would open MAP_STYLE.
  const marksShown = () => store.dispatch(setCurrentLayer(layer(DatasetType.GRID)))
  ToolbarDispatcher.setParams({ marksShown })
  await styleModule().action()
  // Compares the whole list of calls, so a panel opened for the point as well would fail here.
  expect(setVisible.mock.calls).toEqual([[true, 'GRID_STYLE', expect.anything()]])
})
