import { expect, test, vi } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolBarShell } from '../../ToolBarShell'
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
  expect(tool.getMenuData?.('GRID_STYLE')).toHaveLength(3)
})
