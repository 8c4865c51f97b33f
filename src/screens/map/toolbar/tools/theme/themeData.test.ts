/*
 * Calls themeData as other tools do and looks at what reaches a faked engine, or at the rows that
 * come back. The fakes, the toolbox and the toolbar's data are set before each call, because the
 * code under test reads them from shared places while it runs.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ToolBarShell } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { themeData } from './themeData'

const field = { expression: 'Depth', datasourceName: 'Site', datasetName: 'Wells' }
const ofDataset = { themeDatasourceAlias: 'Site', themeDatasetName: 'Wells' }
const ofWells = { DatasourceAlias: 'Site', DatasetName: 'Wells' }
/**
 * Both range themes share this record and differ in their colours: newThemes has a separate
 * ColorScheme for themes made by layer.
 */
const ranges = { ...ofWells, RangeExpression: 'Depth', RangeParameter: '11.0' }

test.each<[string, () => unknown, string, object]>([
  [
    'a theme of a dataset',
    () => themeData.createThemeByDataset(field, { ...ofDataset, themeCreateType: 'THEME_RANGE_STYLE' }),
    'createThemeRangeMap',
    { ...ranges, ColorScheme: 'FF_Blues' },
  ],
  [
    'a theme of a layer',
    () => themeData.createThemeByLayer(field, { themeCreateType: 'THEME_RANGE_STYLE' }),
    'createThemeRangeMap',
    { ...ranges, ColorScheme: 'CD_Cyans' },
  ],
  [
    'how the sizes of a graph grow',
    themeData.setThemeGraphGraduatedMode,
    'setThemeGraphGraduatedMode',
    { LayerName: 'Wells@Site', GraduatedMode: 'THEME_GRAPH_GRADUATEDMODE_LOG_KEY' },
  ],
])('other tools have the engine make %s', async (_, call, operation, record) => {
  // The fake returns the list in which it notes its calls, so the list is compared after the
  // awaited call has ended.
  const calls = fakeService('OThemeCartography', { [operation]: () => true })
  fakeService('OMap', { getLayersByType: () => [], getMapDynamicProjection: () => true })
  GLOBAL.toolBox = { close: () => {} } as unknown as ToolBarShell
  // The graph case takes no arguments and finds its record here, as `themeParams`.
  ToolbarDispatcher.addData({ themeParams: record })
  expect(await call()).not.toBe(false)
  expect(calls).toEqual([[operation, expect.objectContaining(record)]])
})

test('the fields that a graph shows are ticked among its numbers', async () => {
  const list = ['Depth:DOUBLE', 'Name:TEXT', 'Flow:SINGLE'].map((each) => {
    const [expression, fieldTypeStr] = each.split(':')
    return { expression, fieldTypeStr }
  })
  fakeService('OThemeCartography', {
    getThemeExpressionByLayerName: () => ({
      dataset: { datasetName: 'Wells', datasourceName: 'Site' },
      list,
    }),
    getGraphExpressions: () => ({ list: ['Flow'] }),
  })
  await store.dispatch(setCurrentLayer({ name: 'Wells@Site' } as never))
  const [section] = await themeData.getGraphThemeExpressionsData()
  // Name is missing because it is a text field, and a graph takes numbers.
  expect(section!.data.map(({ expression, isSelected }) => [expression, isSelected])).toEqual([
    ['Depth', false],
    ['Flow', true],
  ])
})

// The name is cut at its first point, not its last, and a path without a folder keeps its ending.
test.each([
  ['a/b/c.tar.gz', 'c'],
  ['C:\\data\\d.pqb', 'd'],
  ['d.pqb', 'd.pqb'],
])('the file %s is called %s', (path, name) => expect(themeData.basename(path)).toBe(name))
