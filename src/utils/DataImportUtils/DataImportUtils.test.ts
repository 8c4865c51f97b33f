/*
 * Runs the import utilities against files in memory and faked engine services. A test writes files
 * into the inbox or an account's folder, tells the fakes what the engine answers, calls the
 * utilities and then compares the result or the names left in the folders. The tests share one
 * device, so everything below the root folder is deleted before each of them, and a test has to
 * write whatever it relies on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { FileTools } from '../FileTools'
import { DataImportUtils } from './DataImportUtils'

const device = new DeviceFiles(memoryStore(100_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
vi.spyOn(console, 'warn').mockImplementation(() => {})

const anna = { userName: 'anna' }
const home = '/Quorvi/User/anna/Data'
const inbox = '/Quorvi/Import'

beforeEach(async () => {
  await FileTools.deleteFile('/Quorvi')
})

/**
 * Each file contains its own path, so a test can tell later where a file came from and whether it
 * was overwritten.
 */
const put = async (...paths: string[]) => {
  for (const path of paths) await FileTools.writeFile(path, path)
}
const names = async (folder: string) => (await FileTools.getDirectoryContent(folder)).map(({ name }) => name)

test('finds what can be imported, each thing once and with the files that belong to it', async () => {
  // Keyed by full path. The first workspace names three datasources: one beside it, one elsewhere
  // in the import and one outside it.
  const workspaces: Record<string, object> = {
    [`${inbox}/City/City.ovwu`]: {
      maps: ['City'],
      scenes: [],
      // The second lies in another folder of the import, the third is somebody's own.
      datasources: ['City/City.pqb', 'far/Roads.pqb', '../User/otto/Data/Datasource/Own.pqb'].map((path) => ({
        server: path.startsWith('..') ? `/Quorvi/${path.slice(3)}` : `${inbox}/${path}`,
      })),
    },
    [`${inbox}/Empty.oxwu`]: { maps: [], scenes: [], datasources: [{ server: `${inbox}/Single.pqb` }] },
  }
  fakeService('OMap', {
    getLocalWorkspaceInfo: (path: string) => {
      // Broken.oxwu has no entry, so reading it throws. The search must survive that, and z.kml in
      // the same folder is still found.
      if (!workspaces[path]) throw new Error('damaged')
      return workspaces[path]
    },
  })
  // Besides what should be found, this holds what shouldn't: X.dbf differs from x.shp in case,
  // .sym has nothing before its extension, README has no extension, and y.shp lies in a folder
  // called ~[left].
  await put(
    ...Object.keys(workspaces),
    ...['City/City.pqb', 'City/City.pqd', 'far/Roads.pqb', 'far/Roads.pqd', 'Single.pqb'].map(
      (path) => `${inbox}/${path}`,
    ),
    ...['A.TIF', 'x.shp', 'x.dbf', 'X.dbf', 'x.cpg', '.sym', 'README', '~[left]/y.shp', 'drawing.dxf'].map(
      (path) => `${inbox}/far/${path}`,
    ),
    `${inbox}/Plotting/Army/Symbol/a.png`,
    ...['Symbol/a.plot', 'SymbolIcon/a.png'].map((path) => `${inbox}/Fire/${path}`),
    `${inbox}/broken/Broken.oxwu`,
    `${inbox}/broken/z.kml`,
  )
  const found = await DataImportUtils.getExternalData(inbox)
  // The inbox path has 14 characters, so cutting 15 takes the slash too and leaves far/x.shp.
  const short = (path: string) => path.slice(inbox.length + 1)
  // The order counts as well. Roads.pqb belongs to the City workspace and isn't offered again,
  // while Own.pqb, outside the import, isn't taken along. Empty.oxwu has neither maps nor scenes,
  // so it is left out and its Single.pqb stands alone.
  expect(
    found.map(({ fileType, filePath, relatedFiles }) => [
      fileType,
      short(filePath),
      relatedFiles?.map(short),
    ]),
  ).toEqual([
    ['plotting', 'Plotting/Army', undefined],
    ['plotting', 'Fire', undefined],
    ['workspace', 'City/City.ovwu', ['City/City.pqb', 'City/City.pqd', 'far/Roads.pqb', 'far/Roads.pqd']],
    ['datasource', 'Single.pqb', []],
    ['tif', 'far/A.TIF', undefined],
    ['shp', 'far/x.shp', ['far/x.cpg', 'far/x.dbf']],
    ['kml', 'broken/z.kml', undefined],
  ])
  // A folder that doesn't exist gives an empty list instead of a rejection.
  expect(await DataImportUtils.getExternalData('/Quorvi/Nowhere')).toEqual([])
})

test('scenes are offered with the folders and files that are theirs, beside the maps of the same workspace', async () => {
  const scenes: Record<string, string[]> = {
    'Park.oxwu': ['Park'],
    'Both.ovwu': ['City', 'A&B'],
    'Bad.oxwu': ['Bad'],
  }
  fakeService('OMap', {
    getLocalWorkspaceInfo: (path: string) => ({
      maps: path.endsWith('Both.ovwu') ? ['City'] : [],
      scenes: scenes[path.slice(inbox.length + 1)],
      datasources: [],
    }),
  })
  // The folder of a scene is read from the alias in its XML, which may have a backslash or an
  // escaped character: A&#38;B means A&B. The two of Bad.oxwu lead out of the import.
  const folders: Record<string, string[]> = {
    'Park.oxwu': ['./Park/data.pqb'],
    'Both.ovwu': ['.\\City', './A&#38;B'],
    'Bad.oxwu': ['./..', '/etc'],
  }
  fakeService('OScene', {
    getSceneXMLfromWorkspace: (path: string) =>
      folders[path.slice(inbox.length + 1)]!.map((alias) => ({
        xml: `<a><oml:DataSourceAlias>${alias}</oml:DataSourceAlias></a>`,
      })),
  })
  await put(
    ...[
      ...Object.keys(scenes),
      'Park/own.pqb',
      'City/own.tif',
      'A&B/own.shp',
      'Park.sym',
      'tour.fpf',
      'other.sym',
    ].map((path) => `${inbox}/${path}`),
  )
  const found = await DataImportUtils.getExternalData(inbox)
  const short = (path: string) => path.slice(inbox.length + 1)
  // A workspace with maps and scenes appears twice, once for each use. Bad.oxwu isn't offered at
  // all, Park.sym goes with the scene of its name, and own.tif and own.shp aren't offered apart
  // from the scene folders that hold them.
  expect(
    found.map(({ fileType, fileName, relatedFiles }) => [fileType, fileName, relatedFiles?.map(short)]),
  ).toEqual([
    ['workspace', 'Both.ovwu', []],
    ['workspace3d', 'Both.ovwu', ['City', 'A&B']],
    ['workspace3d', 'Park.oxwu', ['Park', 'Park.sym']],
    ['symbol', 'other.sym', undefined],
  ])
})

/**
 * Has the shape of a search result without related files, so an import can be tried without
 * searching first. The file needn't exist.
 */
const item = (fileType: string, fileName: string) => ({
  fileType,
  fileName,
  directory: inbox,
  filePath: `${inbox}/${fileName}`,
})

const openAll = (refuse = '') =>
  fakeService('ODatasource', {
    getDatasetsByExternalDatasource: ({ server }: { server: string }) => {
      // The name set here is what the failure callback reads, so the test below expects Damaged.
      if (refuse && server.includes(refuse)) throw Object.assign(new Error(server), { name: 'Damaged' })
      return []
    },
    // This count comes back to the caller as the number of lost objects.
    dropUnplaced: () => 2,
  })

test('a data file of another program comes in as a datasource of ours, or not at all', async () => {
  await put(`${inbox}/Site.gpkg`, `${inbox}/Site.gpkg-wal`, `${inbox}/Bad.gpkg`)
  const items = await DataImportUtils.getExternalData(inbox)
  expect(items.map(({ fileType, fileName, relatedFiles }) => [fileType, fileName, relatedFiles])).toEqual([
    ['datasource', 'Bad.gpkg', []],
    ['datasource', 'Site.gpkg', [`${inbox}/Site.gpkg-wal`]],
  ])
  openAll('Bad')
  const failures: string[] = []
  const note = ({ name }: Error) => failures.push(name)
  const lost: unknown[] = []
  // Both imports run at the same time. Promise.all keeps the order of the items, so false belongs
  // to Bad.gpkg and true to Site.gpkg.
  const done = items.map((each) =>
    DataImportUtils.importExternalData(anna, each, note, undefined, (told) => lost.push(told)),
  )
  expect([await Promise.all(done), failures]).toEqual([[false, true], ['Damaged']])
  expect(lost).toEqual([{ objects: 2, values: [] }])
  // The companion file is renamed along with its main file, and the refused import leaves nothing
  // behind.
  expect(await names(`${home}/Datasource`)).toEqual(['Site.pqb', 'Site.pqb-wal'])
})

// Each row gives a title, the kind, file and target folder, the files there before and those there
// afterwards. In the first row only roads.pqb is taken, yet roads.pqd gets the same suffix,
// because the two must keep one name.
test.each([
  [
    'a datasource under a name that is free for both of its files',
    ['datasource', 'roads.pqb', 'Datasource'],
    ['roads.pqb'],
    ['roads.pqb', 'roads_1.pqb', 'roads_1.pqd'],
  ],
  ['colours beside others', ['color', 'warm.ocs', 'Color'], ['warm.ocs'], ['warm.ocs', 'warm_1.ocs']],
  ['symbols', ['symbol', 'trees.sym', 'Symbol'], ['other.sym'], ['other.sym', 'trees.sym']],
  [
    'symbols beside a map of their name',
    ['symbol', 'quay.sym', 'Symbol'],
    ['other.sym'],
    ['other.sym', 'quay_1.sym'],
  ],
] as const)('takes in %s', async (_, [fileType, fileName, folder], there, after) => {
  openAll()
  fakeService('OMap')
  // The map called quay is what pushes quay.sym to quay_1.sym, although no symbol file has that
  // name. roads.pqd is there in every row, but only the datasource takes it along.
  await put(
    `${inbox}/${fileName}`,
    `${inbox}/roads.pqd`,
    `${home}/Map/quay.xml`,
    ...there.map((name) => `${home}/${folder}/${name}`),
  )
  expect(await DataImportUtils.importExternalData(anna, item(fileType, fileName))).toBe(true)
  expect(await names(`${home}/${folder}`)).toEqual(after)
  // The file that was there first still holds its own path below the account's folder; an imported
  // one would hold a path of the inbox.
  expect(await FileTools.readFile(`${home}/${folder}/${there[0]}`)).toContain(home)
})

// Each row gives the arguments and the options the engine should get. Without a name,
// roads.old.kml becomes roads, cut at the first dot; a given name stays. Options for tif pass
// unchanged.
test.each<[string, unknown[], object]>([
  ['kml', ['kml', '/in/roads.old.kml', {}], { datasetName: 'roads', importAsCAD: true }],
  ['kml with a name', ['kml', '/in/a.kml', { datasetName: 'b' }], { datasetName: 'b', importAsCAD: true }],
  ['tif', ['tif', '/in/a.tif', { buildPyramid: true }], { buildPyramid: true }],
])('hands %s to the engine with what it needs to know', async (_, [kind, path, options], told) => {
  const calls = fakeService('ODatasource', { importDataset: () => true })
  const datasource = { name: 'Field.pqb', path: `${home}/Datasource/Field.pqb` }
  expect(
    await DataImportUtils.importDataset(kind as string, path as string, datasource, options as object),
  ).toBe(true)
  const target = { server: datasource.path, alias: 'Field', engineType: 219 }
  // The calls are compared in order: the datasource is closed by its alias after the import.
  expect(calls).toEqual([
    ['importDataset', kind, path, target, told],
    ['closeDatasourceByAlias', 'Field'],
  ])
})

test('a model moves with its labels into a folder of its own, and stays outside without them', async () => {
  const relatedFiles = [`${inbox}/road.txt`, `${inbox}/road_2.txt`]
  await put(`${inbox}/road.tflite`, ...relatedFiles, `${home}/AIModel/road/old.tflite`)
  const model = item('aimodel', 'road.tflite')
  const reasons: object[] = []
  const take = (files: string[]) =>
    DataImportUtils.importExternalData(anna, { ...model, relatedFiles: files }, (reason) =>
      reasons.push(reason),
    )
  // The elements are awaited from left to right, so the second import starts when the first has
  // finished.
  expect([await take(relatedFiles), await take([])]).toEqual([true, false])
  expect(reasons).toMatchObject([{ name: 'LabelsMissing', code: 'road.txt' }])
  // The existing road folder stays untouched, the model gets road_1, and the failed attempt leaves
  // no third folder.
  expect(await names(`${home}/AIModel`)).toEqual(['road', 'road_1'])
  expect(await names(`${home}/AIModel/road_1`)).toEqual(['road.tflite', 'road.txt', 'road_2.txt'])
})

test('what fails, or brings nothing, is told as false', async () => {
  const findAllSymbolGroupFromFile = () => {
    throw new Error('This is no symbol library')
  }
  // An empty list means that the workspace brought nothing, which counts as a failure just like an
  // error.
  fakeService('OMap', { importWorkspaceInfo: () => [], findAllSymbolGroupFromFile })
  await put(`${inbox}/City.ovwu`, `${inbox}/theirs.sym`)
  const tries = [
    item('workspace', 'City.ovwu'),
    item('shp', 'x.shp'),
    item('color', 'missing.ocs'),
    item('symbol', 'theirs.sym'),
  ]
  // These calls must resolve with false; a rejection would fail the test.
  for (const each of tries) expect(await DataImportUtils.importExternalData(anna, each)).toBe(false)
})

test('names for exports are free, and their folder is made', async () => {
  const ask = () => DataImportUtils.getAvailableFileName(`${home}/Temp`, 'MyExportLayer', 'zip')
  expect(await ask()).toBe('MyExportLayer.zip')
  await put(`${home}/Temp/MyExportLayer.zip`, `${home}/Temp/MyExportLayer_1.zip`)
  // Both the plain name and the suffix 1 are taken, so counting goes on to 2.
  expect(await ask()).toBe('MyExportLayer_2.zip')
})

test('an account lists what it keeps by kind, and nothing that is incomplete', async () => {
  // Half lacks its SymbolIcon folder and bare has no label file, so neither is listed. The content
  // of damaged.ocs is just its path, without any colour.
  await put(
    ...['.pqb', 'field.pqb', 'field.pqd', 'Label_anna#.pqb', 'city.oci/0.png'].map(
      (name) => `${home}/Datasource/${name}`,
    ),
    ...['a.xml', 'a.exp'].map((name) => `${home}/Map/${name}`),
    ...['Army/Symbol/a.png', 'Army/SymbolIcon/a.png', 'Half/Symbol/a.png'].map(
      (name) => `${home}/Plotting/${name}`,
    ),
    ...['road/MODEL.TFLITE', 'road/a.txt', 'bare/b.tflite'].map((name) => `${home}/AIModel/${name}`),
    `${home}/Color/damaged.ocs`,
  )
  const block = '<DataBlock><Red>1</Red><Green>2</Green><Blue>3</Blue></DataBlock>'
  await FileTools.writeFile(`${home}/Color/one.ocs`, `<ColorScheme>${block}</ColorScheme>`)
  const list = async (kind: string) =>
    (await DataImportUtils.getLocalData(anna, kind)).map(({ name }) => name)
  // The datasource for labels is left out, and so is the companion field.pqd. city.oci counts
  // although it is a folder.
  expect(await list('DATA')).toEqual(['.pqb', 'city.oci', 'field.pqb'])
  expect(await list('MAP')).toEqual(['a.xml'])
  expect(await list('TEMPLAE_PLOTTING')).toEqual(['Army'])
  // The extension is recognised in capitals too, and the name keeps its spelling.
  expect(await DataImportUtils.getLocalData(anna, 'AIMODEL')).toMatchObject([
    { name: 'road', tflite: 'MODEL.TFLITE', labels: ['a.txt'] },
  ])
  // A colour file that can't be read as a scheme is still listed, with no colours.
  expect(await DataImportUtils.getLocalData(anna, 'COLOR')).toMatchObject([
    { name: 'damaged.ocs', colors: [] },
    { name: 'one.ocs', colors: [{ r: 1, g: 2, b: 3 }] },
  ])
  // Every plain object inherits a member called toString, so a careless lookup by kind would find
  // a function here. An unknown kind has to give an empty list.
  expect(await list('toString')).toEqual([])
})

test('the marks of an account are found, also when no file can bear its name', async () => {
  // The colon is written as %3A in both the folder and the file name. The fake answers for exactly
  // this path, so a differently escaped one would find no marks.
  const file = '/Quorvi/User/a%3Ab/Data/Label/Label_a%3Ab#.pqb'
  await put(file)
  fakeService('OMap', { getZOVNameOfLabel: (path: string) => (path === file ? [{ name: 'Trees' }] : []) })
  expect(await DataImportUtils.getLocalData({ userName: 'a:b' }, 'LABEL')).toEqual([{ name: 'Trees' }])
})
