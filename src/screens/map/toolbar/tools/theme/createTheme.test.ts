/*
 * Walks through the making of a theme as taps would: a kind is picked from the table, then a
 * dataset from the list that the toolbox was told to show. The engine's services are faked, and
 * the last call of `setVisible` holds what is on offer.
 */
import { expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import type { DialogHandle } from '@/components'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolBarShell } from '../../ToolBarShell'
import { createTable } from './createTheme'

test.each([true, false])(
  'a new theme is the current layer, and asks for other coordinate systems to be fitted in, unless the map does that: %s',
  async (fits) => {
    const list = [{ datasetName: 'Wells', datasetType: 'POINT', datasourceName: 'Site' }]
    fakeService('OThemeCartography', {
      getAllDatasetNames: () => [{ datasource: { alias: 'Site' }, list }],
      createHeatMap: () => ({ Result: true }),
    })
    // The new layer isn't the first one here: a label layer and a plotting layer lie above it, and
    // the current layer must still become Wells.
    const layers = ['Default@Label_a#', 'PlotEdit_Drill@Drill_plotting', 'Wells@Site', 'Roads@Site']
    const getLayersByType = () => layers.map((name) => ({ name }))
    fakeService('OMap', { getLayersByType, getMapDynamicProjection: () => fits })
    const setDialogVisible = vi.fn()
    GLOBAL.dialog = { setDialogVisible } as unknown as DialogHandle
    const setVisible = vi.fn()
    GLOBAL.toolBox = { setVisible, close: () => {} } as unknown as ToolBarShell

    const heat = createTable().find(({ key }) => key === 'THEME_HEATMAP')!
    await heat.action?.(heat)
    // The first dataset of the first datasource, here Wells of Site. Its action makes the heat
    // map.
    await setVisible.mock.lastCall?.[2].data[0].data[0].action()
    expect(setDialogVisible).toHaveBeenCalledTimes(fits ? 0 : 1)
    expect(store.getState().layers.currentLayer.name).toBe('Wells@Site')
  },
)

test.each([
  ['THEME_GRID_RANGE', ['GRID', 'DEM', 'IMAGE']],
  ['THEME_UNIQUE_STYLE', ['REGION']],
])('for %s only what has its cells or fields is offered, and nothing that was drawn', async (kind, types) => {
  // Each dataset is named after its type, so the titles in the result tell which types were let
  // through.
  const listOf = (...types: string[]) => types.map((type) => ({ datasetName: type, datasetType: type }))
  fakeService('OThemeCartography', {
    getAllDatasetNames: () => [
      { datasource: { alias: 'Label_anna#_1' }, list: listOf('IMAGE') },
      { datasource: { alias: 'Site' }, list: listOf('REGION', 'GRID', 'DEM', 'IMAGE') },
    ],
  })
  const setVisible = vi.fn()
  GLOBAL.toolBox = { setVisible } as unknown as ToolBarShell
  const theme = createTable().find(({ key }) => key === kind)!
  await theme.action?.(theme)
  // Lists must agree in length too, so a section for the label source would fail, although its
  // IMAGE suits the grid kind.
  expect(setVisible.mock.lastCall?.[2].data).toMatchObject([
    { title: 'Site', data: types.map((title) => ({ title })) },
  ])
})
