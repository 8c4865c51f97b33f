/*
 * Makes and changes thematic maps on data files that are kept in memory. Before each test a
 * datasource with two vector datasets and a small grid is written, opened in a session and given
 * an empty map. The tests then send records as pages do, and look at the theme of the resulting
 * layer, at the names of errors, or at whether the document is still the same object. Many of the
 * expected breaks follow from the values of POP that are written there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import { layerRecord } from '../document/layerRecord'
import { allLayers } from '../document/layerTree'
import { newMap } from '../document/newMap'
import type { VectorLayer } from '../document/types'
import { wgs84 } from '../geometry/crs'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { themeKinds, themeOf } from '../theme/themeKinds'
import type { GraphTheme, GridUniqueTheme } from '../theme/types'
import { createHistoryOperations } from './history'
import { createLayerOperations } from './layers'
import { createOThemeCartography } from './OThemeCartography'

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'
const towns = { DatasourceAlias: 'Field', DatasetName: 'Towns' }
const grid = { DatasourceAlias: 'Field', DatasetName: 'Soil' }

let data: DataFiles
let session: Session
let themes: ReturnType<typeof createOThemeCartography>

beforeEach(async () => {
  data = new DataFiles(memoryStore())
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [
    plainField('POP', FieldType.INT32),
    plainField('WOMEN', FieldType.DOUBLE),
    plainField('Soil', FieldType.TEXT),
    plainField('Same', FieldType.DOUBLE),
    plainField('Empty', FieldType.DOUBLE),
    plainField('Debt', FieldType.DOUBLE),
  ]
  for (const [name, type] of [
    ['Towns', DatasetType.REGION],
    ['Wells', DatasetType.POINT],
  ] as const)
    await data.createDataset(path, { name, type, crs: wgs84, fields })
  const ring = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 0],
  ]
  // POP is 120, 0, 480, null and 1100. The && hands 0 and null on as they are, so WOMEN is 60, 0,
  // 240, null, 550 and Debt has no value above 0. "Empty" is left out on purpose: it is a field
  // without values.
  const features = [120, 0, 480, null, 1100].map((POP, i) => ({
    geometry: { type: 'Polygon' as const, coordinates: [ring] },
    values: {
      POP,
      WOMEN: POP && POP / 2,
      Debt: POP && -POP,
      Soil: ['Sand', 'Clay', 'Sand', null, 'Peat'][i]!,
      Same: 7,
    },
  }))
  await data.append({ path, dataset: 'Towns' }, features)
  const bounds = { left: 0, bottom: 0, right: 3, top: 2 }
  // Of the values in the grid, 4 alone has a name. The legend has to fall back on the number for 2
  // and 10.
  const classes = [{ value: 4, color: '#112233', name: 'Peat' }]
  const raster = {
    name: 'Soil',
    type: DatasetType.GRID,
    crs: wgs84,
    bounds,
    width: 3,
    height: 2,
    bands: 1,
    classes,
  }
  await data.createRaster(path, raster)
  const window = { column: 0, row: 0, width: 3, height: 2 }
  // Six cells for a window of 3 by 2. The NaN stands for a cell without a value and must not
  // become a class of its own.
  await data.writeRaster({ path, dataset: 'Soil' }, window, [Float32Array.of(4, 2, 2, Number.NaN, 4, 10)])
  session = createSession(data)
  // The alias given here is what DatasourceAlias in the records refers to, and what follows the @
  // in names of layers.
  await session.openDatasource('Field', path)
  session.replace(newMap())
  themes = createOThemeCartography(session)
})

/**
 * A new theme is put above the others, so this is the one made last. It is read anew at each call,
 * because a change puts another document in the session.
 */
const top = () => session.document!.layers[0] as VectorLayer
const LayerName = 'Towns@Field'

test('each kind becomes a layer on top, by the records that pages send', async () => {
  // The plain layer has to be there first: createThemeGraphMapByLayer finds its data through a
  // layer of that name.
  await createLayerOperations(session).addLayers(['Towns'], 'Field')
  const ranges = { RangeExpression: 'POP', RangeMode: 0, RangeParameter: '5.0', ColorScheme: 'CD_Cyans' }
  const graph = { GraphExpressions: ['POP', 'WOMEN'], ThemeGraphType: 'THEME_GRAPH_ROSE3D' }
  const made = [
    await themes.createThemeUniqueMap({ ...towns, UniqueExpression: 'Soil', ColorScheme: 'BB_Green' }),
    await themes.createThemeRangeMap({ ...towns, ...ranges }),
    await themes.createUniformThemeLabelMap({ ...towns, LabelExpression: 'Soil', FontName: '宋体' }),
    await themes.createUniqueThemeLabelMap({ ...towns, UniqueExpression: 'POP', ColorScheme: 'DA_Ragular' }),
    await themes.createRangeThemeLabelMap({ ...towns, ...ranges }),
    await themes.createThemeGraphMap({ ...towns, ...graph }),
    await themes.createThemeGraphMapByLayer({ LayerName, ...graph }),
    await themes.createDotDensityThemeMap({ ...towns, DotExpression: 'POP', Value: '20' }),
    await themes.createGraduatedSymbolThemeMap({
      ...towns,
      GraSymbolExpression: 'POP',
      GraduatedMode: 'LOGARITHM',
    }),
    await themes.createThemeGridUniqueMap({ ...grid, GridUniqueColorScheme: 'EE_Lake' }),
    await themes.createThemeGridRangeMap({ ...grid, GridRangeColorScheme: 'FF_Blues' }),
    await themes.createHeatMap({ DatasourceAlias: 'Field', DatasetName: 'Wells', ColorType: 'ZA_Insights' }),
  ]
  // The two kinds for grids and the heat map answer with a record, the nine before them with a
  // plain true.
  expect(made).toEqual([...Array(9).fill(true), ...Array(3).fill({ Result: true })])
  // Layers lie with the newest first. Reversed, they stand in the order in which they were made,
  // with the plain layer as 0 in front.
  const records = allLayers(session.document!.layers).map(layerRecord).reverse()
  expect(records.map(({ themeType, isHeatmap }) => (isHeatmap ? 'heat' : themeType))).toEqual([
    ...[0, 1, 2, 7, 8, 9, 3, 3, 5, 4, 11, 12],
    'heat',
  ])
  const [soil] = session.document!.layers.filter((layer) => themeOf(layer)?.kind === 'gridUnique')
  expect(themeKinds.gridUnique.legend(themeOf(soil!) as GridUniqueTheme).map(({ title }) => title)).toEqual([
    ...['2', 'Peat', '10'],
  ])
  // Ten of these layers show Towns, and still no two may share a name, since later calls find a
  // layer by it.
  expect(new Set(records.map(({ name }) => name)).size).toBe(records.length)
})

test('whatever stands against a theme leaves the map as it was, and has a name', async () => {
  const before = session.document
  const name = (error: Error) => error.name
  // What is given in "more" comes last and so wins over the terms before it, even over the name of
  // the dataset.
  const range = (RangeExpression: string, more = {}) =>
    themes.createThemeRangeMap({ ...towns, RangeExpression, RangeParameter: '5.0', ...more }).catch(name)
  // Each call fails for a reason that lies in the data: Soil is text, Same is 7 throughout, mode 3
  // meets the 0 in POP, and 30 classes are asked of four values. The heat map and the grid theme
  // need no catch, as they answer with a record that holds the error.
  expect([
    await range('Gone'),
    await range('Soil'),
    await range('Same'),
    await range('Empty'),
    await range('POP', { RangeMode: 3 }),
    await range('POP', { RangeMode: 4, RangeParameter: 30 }),
    await themes.createHeatMap(towns),
    await themes.createThemeGridRangeMap(towns),
    await themes.createThemeUniqueMap({ ...grid, UniqueExpression: 'POP' }).catch(name),
    await themes.createThemeGraphMap({ ...towns, GraphExpressions: [] }).catch(name),
    await range('POP', { DatasetName: 'Gone' }),
  ]).toEqual([
    ...['NoSuchField', 'WrongKind', 'AllEqual', 'NoValues', 'NotPositive', 'TooFewValues'],
    { Result: false, Error: 'TypeError' },
    { Result: false, Error: 'WrongKind' },
    ...['WrongKind', 'NoFields', 'NotFound'],
  ])
  // Compared by identity: a refused theme may not even put an equal copy in the place of the
  // document.
  expect(session.document).toBe(before)
})

test('a symbol whose size no logarithm gives is refused, and the others stay as they are', async () => {
  // Debt holds -120, -480 and -1100. With no mode in the record it is refused just as for a
  // logarithm, while the constant and the square root modes take it.
  const terms = { ...towns, GraSymbolExpression: 'Debt' }
  const refused = { name: 'Negative' }
  await expect(themes.createGraduatedSymbolThemeMap(terms)).rejects.toMatchObject(refused)
  const mode = (end: string) => ({ GraduatedMode: `THEME_GRADUATED_SYMBOL_GRADUATEDMODE_${end}` })
  expect(await themes.createGraduatedSymbolThemeMap({ ...terms, ...mode('CONS_KEY') })).toBe(true)
  const before = session.document
  const change = themes.modifyGraduatedSymbolThemeMap({ LayerName, ...mode('LOG_KEY') })
  await expect(change).rejects.toMatchObject(refused)
  expect(session.document).toBe(before)
  expect(await themes.modifyGraduatedSymbolThemeMap({ LayerName, ...mode('SQUARE_KEY') })).toBe(true)
})

test('a graph of another form is measured as that form is, unless somebody has chosen how', async () => {
  await themes.createThemeGraphMap({ ...towns, GraphExpressions: ['POP', 'WOMEN'] })
  const growths = []
  // One after the other, as each growth has to be read before the next form replaces it.
  for (const form of ['PIE', 'BAR', 'RING'])
    if (await themes.setThemeGraphType({ LayerName, ThemeGraphType: `THEME_GRAPH_${form}` }))
      growths.push((top().theme as GraphTheme).growth)
  expect(growths).toEqual(['squareRoot', 'constant', 'squareRoot'])
  await themes.setThemeGraphGraduatedMode({ LayerName, GraduatedMode: 'THEME_GRAPH_GRADUATEDMODE_LOG_KEY' })
  // Left to itself, a bar graph would go back to "constant", as the loop has shown. The mode
  // chosen by hand has to outlast the change of form.
  await themes.setThemeGraphType({ LayerName, ThemeGraphType: 'THEME_GRAPH_BAR' })
  expect(top().theme).toMatchObject({ growth: 'logarithm' })
})

test('a large grid is divided by all of its sample', async () => {
  const [width, height] = [500, 400]
  const bounds = { left: 0, bottom: 0, right: 5, top: 4 }
  const raster = { name: 'Terrain', type: DatasetType.GRID, crs: wgs84, bounds, width, height, bands: 1 }
  await data.createRaster(path, raster)
  // Each cell holds the number of its column, 0 to 499, so two classes meet at 249.5, which is
  // rounded to 250. A sample that missed the columns on the right would give a lower break.
  const heights = Float32Array.from({ length: width * height }, (_, cell) => cell % width)
  await data.writeRaster({ path, dataset: 'Terrain' }, { column: 0, row: 0, width, height }, [heights])
  const terms = { ...grid, DatasetName: 'Terrain', RangeParameter: 2 }
  expect(await themes.createThemeGridRangeMap(terms)).toEqual({ Result: true })
  expect(themeOf(session.document!.layers[0]!)).toMatchObject({ classes: { breaks: [250] } })
})

test('another colour asks for no data, another number of classes reads them once', async () => {
  await themes.createThemeRangeMap({
    ...towns,
    RangeExpression: 'POP',
    RangeParameter: '4',
    ColorScheme: 'FF_Blues',
  })
  expect(top().theme).toMatchObject({ classes: { breaks: [275, 550, 825] } })
  // Set up after the theme is made, so that the reading done for its creation doesn't count. The
  // changes below have to get by with the values read then.
  const read = vi.spyOn(data, 'column')
  const Colors = [
    { r: 255, g: 0, b: 0 },
    { r: 0, g: 0, b: 255 },
  ]
  await themes.setRangeColorScheme({ LayerName, Colors })
  for (const RangeParameter of [5, 6, 2])
    await themes.modifyThemeRangeMap({ LayerName, RangeParameter }, true)
  expect(read).not.toHaveBeenCalled()
  // Two classes take their colours from the middle of each half of the ramp: a quarter of the way
  // from red to blue gives 191, 0, 64, which is #bf0040.
  expect(top().theme).toMatchObject({
    classes: { breaks: [550], items: [{ color: '#bf0040' }, { color: '#4000bf' }] },
  })
  // One step takes back 5, 6 and 2 together. If each had a step of its own, the count would be 6
  // here and not 4.
  await session.history.undo()
  expect(await themes.getRangeCount({ LayerName })).toBe(4)
})

test('a colour that is chosen while another field is still being read goes with that field', async () => {
  await themes.createThemeRangeMap({ ...towns, RangeExpression: 'POP', RangeParameter: 2 })
  const Colors = [{ r: 255, g: 0, b: 0 }]
  // Both start from the same theme, and the colour arrives while WOMEN is being read. If the
  // slower one wrote back what it had started from, the colour would be lost. WOMEN goes up to
  // 550, hence the break at 275.
  await Promise.all([
    themes.setRangeExpression({ LayerName, RangeExpression: 'WOMEN' }),
    themes.setRangeColorScheme({ LayerName, Colors }),
  ])
  const classes = { breaks: [275], items: [{ color: '#ff0000' }, { color: '#ff0000' }] }
  expect(top().theme).toMatchObject({ field: 'WOMEN', classes })
})

test('what still reads its values when the map is given back changes nothing any more', async () => {
  await themes.createThemeRangeMap({ ...towns, RangeExpression: 'POP', RangeParameter: 3 })
  const history = createHistoryOperations(session)
  await history.noteMap()
  const before = session.document
  // Started but not awaited, so that both are still reading when the map is given back. The catch
  // is attached at once, so that no rejection goes unhandled meanwhile.
  const late = [
    themes.setRangeExpression({ LayerName, RangeExpression: 'WOMEN' }),
    themes.createThemeRangeMap({ ...towns, RangeExpression: 'WOMEN' }),
  ].map((change) => change.catch(({ name }: Error) => name))
  await history.giveMapBack()
  expect(await Promise.all(late)).toEqual(['Stopped', 'Stopped'])
  expect(session.document).toBe(before)
})

test('classes go out one by one and come back with other bounds and colours', async () => {
  await themes.createThemeRangeMap({ ...towns, RangeExpression: 'POP', RangeParameter: 3 })
  const items = await themes.getRangeList({ LayerName })
  // 1100 in three parts gives 366.7 and 733.3, rounded to whole numbers. The outer bounds are open
  // and are written as min and max.
  expect(items.map(({ caption }) => caption)).toEqual(['min <= X < 367', '367 <= X < 733', '733 <= X < max'])
  const [first, second, last] = items
  // Bounds travel as text, and each end has to be the start of the next class: 100 and 200 become
  // the two breaks.
  const RangeList = [
    { ...first!, end: '100', visible: false },
    { ...second!, start: '100', end: '200', color: { r: 1, g: 2, b: 3 } },
    { ...last!, start: '200' },
  ]
  expect(await themes.setCustomThemeRange({ LayerName, RangeList })).toBe(true)
  expect(top().theme).toMatchObject({
    classes: { mode: 5, breaks: [100, 200], items: [{ visible: false }, { color: '#010203' }, {}] },
  })
  // In reverse the bounds no longer follow on each other. That is answered with false and not
  // thrown.
  expect(await themes.setCustomThemeRange({ LayerName, RangeList: RangeList.toReversed() })).toBe(false)

  await themes.createThemeUniqueMap({ ...towns, UniqueExpression: 'Soil' })
  // "Towns@Field" belongs to the range theme below, so the name of the new layer has to be asked
  // for.
  const { name } = top()
  const values = await themes.getUniqueList({ LayerName: name })
  // Sand occurs twice and is listed once, and the feature without a soil adds no entry.
  expect(values.map(({ title }) => title)).toEqual(['Clay', 'Peat', 'Sand'])
  const hidden = values.map((item) => ({ ...item, visible: item.title === 'Peat' }))
  expect(await themes.setCustomThemeUnique({ LayerName: name, RangeList: hidden })).toBe(true)
  expect(await themes.getUniqueList({ LayerName: name })).toEqual(hidden)
})

test('what can be made a theme of is listed by names of kinds', async () => {
  // The cast tells the compiler that there is one datasource, so that its parts can be taken out
  // without a check for undefined.
  const [{ datasource, list }] = (await themes.getAllDatasetNames()) as [
    Awaited<ReturnType<typeof themes.getAllDatasetNames>>[0],
  ]
  expect([datasource.alias, list.map(({ datasetType }) => datasetType)]).toEqual([
    'Field',
    ['REGION', 'POINT', 'GRID'],
  ])
  const fields = await themes.getThemeExpressionByDatasetName('EN', 'Field', 'Towns')
  expect(fields.dataset).toMatchObject({ datasetName: 'Towns', datasetType: 'REGION' })
  // One field stands ahead of those that were given when the dataset was made. The slice skips it
  // and takes POP, WOMEN and Soil.
  expect(fields.list.slice(1, 4)).toMatchObject([
    { expression: 'POP', fieldTypeStr: 'INT32', datasourceName: 'Field', datasetName: 'Towns' },
    { fieldTypeStr: 'DOUBLE' },
    { fieldTypeStr: 'TEXT' },
  ])
})
