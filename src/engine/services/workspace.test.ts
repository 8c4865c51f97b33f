import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { memoryStore } from '@/platform/files/memoryStore'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import type { Http } from '@/platform/http'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { DatasetType } from '../codes/DatasetType'
import { DataFiles } from '../data/DataFiles'
import { memoryStore as dataStore } from '../data/storage/memoryStore'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { editorOf } from '../edit/Editor'
import { unknownSystem, wgs84 } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { Position } from '../geometry/types'
import type { SceneDocument } from '../scene/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { readScene, writeScene } from '../workspace/sceneShelf'
import { workspaceFromXml, workspaceToXml } from '../workspace/workspaceFile'
import { createLayerOperations } from './layers'
import { createOProcess } from './OProcess'
import { createTaggingOperations } from './tagging'
import { createWorkspaceOperations } from './workspace'

const anna = '/Quorvi/User/anna'
const server = `${anna}/Data/Datasource/Survey.pqb`
const survey = { server, engineType: 219, alias: 'Survey' }

let data: DataFiles
let files: DeviceFiles
let session: Session
let map: ReturnType<typeof createWorkspaceOperations>

/** As after a restart: nothing is open, the files are there. */
function start() {
  // The new session has no open datasources and no document; data and files are left as they are,
  // so a test can call this midway to see what was really kept.
  session = createSession(data)
  session.setAccount(anna)
  const places = memoryKeyValueStore()
  // The HTTP client is an empty object, so no request can be answered here. One new key-value
  // store serves both of the last parameters, and what was put into it doesn't outlive the next
  // start.
  map = createWorkspaceOperations(session, files, {} as Http, { onChange: () => () => {} }, places, places)
}

beforeEach(async () => {
  data = new DataFiles(dataStore())
  files = new DeviceFiles(memoryStore())
  await data.createDatasource(server)
  await data.openDatasource(server)
  // Hydrants has to stay the first dataset: the tests open it by index 0 and expect a layer called
  // Hydrants@Survey.
  await data.createDataset(server, { name: 'Hydrants', type: DatasetType.POINT, crs: wgs84 })
  await data.createDataset(server, { name: 'Roads', type: DatasetType.LINE, crs: wgs84 })
  const at = (x: number, y: number) => ({
    geometry: { type: 'Point' as const, coordinates: [x, y] },
    values: {},
  })
  // Two points give Hydrants an extent whose middle can be checked. Roads stays empty, which the
  // tests of views and exported marks rely on.
  await data.append({ path: server, dataset: 'Hydrants' }, [at(8, 50), at(9, 51)])
  // Closed again so that a test starts with nothing open and the operations have to open the
  // datasource themselves.
  await data.closeDatasource(server)
  start()
})

/**
 * Goes through the session's change and copies document and settings instead of writing into them,
 * so the map counts as modified afterwards.
 */
const setBackground = (background: string) =>
  session.change((document) => ({ ...document, settings: { ...document.settings, background } }))
const layerNames = () => session.document?.layers.map(({ name }) => name)

test('a map is saved, closed, found after a restart and looks the same, with the data it shows', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.openDatasourceWithName(survey, 'Roads')
  // The middle of the two hydrants: (8 + 9) / 2 = 8.5 and (50 + 51) / 2 = 50.5. Roads was opened
  // after them and has no extent, so it must not move the view.
  expect(session.document?.view.center).toEqual([8.5, 50.5])
  setBackground('#1E477C')
  expect(await map.mapIsModified()).toBe(true)
  expect(await map.saveMapName('Harbour', '', { filterLayers: [] })).toBe('Harbour')
  expect(await map.mapIsModified()).toBe(false)
  // Taken after the save, to be compared as text with what the map gives after the restart.
  const before = await map.mapToXml()
  // Paths in this file start at the account's folder: /Quorvi/User/anna/Data/… is kept as
  // anna/Data/….
  expect(JSON.parse(await files.readText(`${anna}/Data/Map/Harbour.exp`))).toEqual({
    filterLayers: [],
    Datasources: [{ Server: 'anna/Data/Datasource/Survey.pqb', Alias: 'Survey' }],
    Resources: 'anna/Data/Symbol/Harbour',
  })

  start()
  // A name without a map is answered with false, not with an error; addMap differs in this and
  // rejects.
  expect(await map.openMapName('Harbor')).toBe(false)
  expect(await map.openMapName('Harbour')).toBe(true)
  expect(await map.openMapByName('Harbour')).toBe(true)
  expect(await map.mapToXml()).toBe(before)
  expect(session.path('Survey')).toBe(server)
  expect(await map.getMapInfo()).toEqual({ name: 'Harbour', missing: [] })
  // Index -1 stands for no single map: after it the list is empty.
  expect([await map.closeMap(), await map.removeMapByIndex(-1)]).toEqual([true, true])
  expect([await map.isAnyMapOpened(), await map.getMaps()]).toEqual([false, []])
})

// Both ways of saving must end with the same files, so one expectation serves them.
test.each([
  ['a copy', true],
  ['a map under a new name', false],
])(
  '%s has the symbols and animations of its map, not what a deleted one left under that name',
  async (_, isCopy) => {
    await map.openDatasourceWithIndex(survey, 0)
    await map.saveMapName('Harbour')
    // Harbour owns the first three files. Those under Quay are leftovers, as there is no map file
    // of that name. The user's quay_1.lsl differs from Quay_1 in case alone and still occupies
    // that number.
    const texts = {
      'Symbol/Harbour.sym': 'posts',
      'Symbol/Harbour.bru': 'lawn',
      'Animation/Harbour/drill.json': 'a drill',
      'Symbol/Quay.sym': 'cranes',
      'Symbol/Quay.lsl': 'rails',
      'Symbol/Quay.bru': 'lawn',
      'Symbol/quay_1.lsl': 'of the user',
      'Animation/Quay/old.json': 'a crane turns',
    }
    for (const [path, text] of Object.entries(texts)) await files.write(`${anna}/Data/${path}`, text)
    // Leftover symbols don't make a name taken, so the map becomes Quay without a number.
    expect(await map.saveMapName('Quay', '', {}, isCopy)).toBe('Quay')
    const found: Record<string, string> = {}
    for (const folder of ['Symbol', 'Animation'])
      for (const { path, isDirectory } of await files.listDeep(`${anna}/Data/${folder}`))
        if (!isDirectory) found[path.slice(`${anna}/Data/`.length)] = await files.readText(path)
    // Quay now has Harbour's files, and its leftovers have moved to Quay_2 because number 1 is
    // occupied. The old Quay.bru had the same text as Harbour's, "lawn", so there is no
    // Quay_2.bru. Quay.lsl moved too, though Harbour has nothing to put in its place; otherwise
    // the new map would show rails that aren't its own.
    expect(found).toEqual({
      'Symbol/Harbour.sym': 'posts',
      'Symbol/Harbour.bru': 'lawn',
      'Animation/Harbour/drill.json': 'a drill',
      'Symbol/Quay.sym': 'posts',
      'Symbol/Quay.bru': 'lawn',
      'Animation/Quay/drill.json': 'a drill',
      'Symbol/quay_1.lsl': 'of the user',
      'Symbol/Quay_2.sym': 'cranes',
      'Symbol/Quay_2.lsl': 'rails',
      'Animation/Quay_2/old.json': 'a crane turns',
    })
  },
)

test('a map without a file meets nothing of a deleted one under its name, and takes its own along when it goes', async () => {
  const write = async (texts: Record<string, string>) => {
    for (const [path, text] of Object.entries(texts)) await files.write(`${anna}/Data/${path}`, text)
  }
  // Lists files without folders, relative to the Data folder, so the result compares directly with
  // the keys given to write.
  const found = async () =>
    (
      await Promise.all(['Symbol', 'Animation'].map((folder) => files.listDeep(`${anna}/Data/${folder}`)))
    ).flatMap((all) => all.flatMap(({ path, isDirectory }) => (isDirectory ? [] : path.split('/Data/')[1])))
  // Quay and Pier are leftovers of deleted maps. Animation/Map belongs to the open map as long as
  // it has no name, and has to follow it to Quay with the first save.
  await write({
    'Symbol/Quay.sym': 'cranes',
    'Animation/Quay/old.json': 'a crane turns',
    'Animation/Map/drill.json': 'of a map without a name',
    'Symbol/Pier.sym': 'boats',
  })
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Quay')
  await map.closeMap()

  // Must come before the next write: it moves the old "boats" to Pier_1.sym, which the new
  // Pier.sym would otherwise overwrite.
  await map.makeRoomForMap('Pier')
  await write({ 'Symbol/Pier.sym': 'of the new map' })
  await map.openDatasourceWithIndex(survey, 0)
  // Gives the open map its name before any map file exists. The save that follows then takes
  // Pier.sym for the map's own and leaves it in place instead of moving it aside.
  await map.keepMapChanges('MAP_EDIT', 'Pier')
  expect(await map.getMapName()).toBe('Pier')
  await map.saveMapName('Pier')
  const others = ['Symbol/Pier_1.sym', 'Symbol/Quay_1.sym', 'Animation/Quay_1/old.json']
  const own = ['Symbol/Pier.sym', 'Animation/Quay/drill.json']
  expect((await found()).sort()).toEqual([...others, ...own].sort())

  await map.closeMap()
  // The map file goes first, then its name is forgotten. That removes Pier.sym and Quay's
  // drill.json, while the numbered files, which came from older maps, stay.
  for (const name of ['Quay', 'Pier']) {
    await files.remove(`${anna}/Data/Map/${name}.xml`)
    await map.forgetDeletedMap(`${anna}/Data/Map/${name}.xml`)
  }
  expect((await found()).sort()).toEqual(others.toSorted())
})

test('saving again writes the own file; a stranger’s name becomes a free one; a copy changes nothing here', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  // A map that was never saved has no file of its own, so a save without a name answers false
  // instead of choosing one.
  expect(await map.saveMap('', false, false)).toBe(false)
  await map.saveMapName('Harbour', '', { Template: 'anna/Data/Template/A.xml' })
  setBackground('#111111')
  expect(await map.saveMap('', false, false)).toBe(true)
  expect(await map.saveMapName('Harbour')).toBe('Harbour')
  // The saves in between passed no Template, and it is still there: what an earlier save put into
  // this file is carried over.
  expect(JSON.parse(await files.readText(`${anna}/Data/Map/Harbour.exp`)).Template).toBe(
    'anna/Data/Template/A.xml',
  )
  setBackground('#222222')
  await files.write(`${anna}/Data/Animation/Harbour/drill.json`, 'a drill')
  // A copy can't share the file of the open map, even under that map's own name, so it becomes
  // Harbour_1 and gets the animation too. The open map stays Harbour and stays modified, as
  // #222222 hasn't been written to its own file.
  expect(await map.saveMapName('Harbour', '', {}, true)).toBe('Harbour_1')
  expect(await files.readText(`${anna}/Data/Animation/Harbour_1/drill.json`)).toBe('a drill')
  expect([await map.getMapName(), await map.mapIsModified()]).toEqual(['Harbour', true])
  // The device died as a map of this name was deleted.
  await files.write(`${anna}/Data/Map/Quay.exp`, '{}')
  // An .exp without its .xml is no map, so the name counts as free and gets no number.
  expect(await map.saveMapName('Quay', '', {}, true)).toBe('Quay')

  start()
  await map.openDatasourceWithIndex(survey, 1)
  // This new map isn't the one in Harbour.xml, and a different case doesn't make the name free, so
  // saveMap refuses. saveMapName looks for a free name instead: Harbour and the copy Harbour_1
  // exist, so it is Harbour_2. The file of the first map keeps #111111.
  expect(await map.saveMap('harbour')).toBe(false)
  expect(await map.saveMapName('Harbour')).toBe('Harbour_2')
  expect(await map.getMapName()).toBe('Harbour_2')
  expect(await files.readText(`${anna}/Data/Map/Harbour.xml`)).toContain('#111111')
})

test.each(['Site 3: "north"', '20%de', 'Nº 5 😀'])('a map called %s keeps its one file', async (wanted) => {
  await map.openDatasourceWithIndex(survey, 0)
  // The test goes on with the answered name, not the wanted one, because characters such as the
  // colon and the quote can't stand in file names everywhere.
  const name = await map.saveMapName(wanted)
  // Saving under the answered name or under an empty one must both be recognised as saving the
  // same map; a failed match would add a number.
  expect([await map.saveMapName(name), await map.saveMapName(''), await map.saveMap('')]).toEqual([
    name,
    name,
    true,
  ])
  // One .xml and one .exp. A second pair would mean that a later save took the map for a stranger.
  expect(await files.list(`${anna}/Data/Map`)).toHaveLength(2)
  start()
  expect([await map.openMapName(name), await map.openMapByName(name)]).toEqual([true, true])
})

test('a save that fails leaves the old file whole and the map open and marked as changed', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  const old = [
    await files.readText(`${anna}/Data/Map/Harbour.xml`),
    await files.readText(`${anna}/Data/Map/Harbour.exp`),
  ]
  setBackground('#333333')
  // The device is full as soon as the second of the two files is written.
  const { write } = files
  vi.spyOn(files, 'write').mockImplementation((path, content) =>
    path.endsWith('.exp')
      ? Promise.reject(new Error('The device is full'))
      : write.call(files, path, content),
  )
  await expect(map.saveMapName('Harbour')).rejects.toThrow('full')
  // The .xml could be written and still has its old text, so neither file may be replaced before
  // both new ones are complete.
  expect([
    await files.readText(`${anna}/Data/Map/Harbour.xml`),
    await files.readText(`${anna}/Data/Map/Harbour.exp`),
  ]).toEqual(old)
  expect([await map.getMapName(), await map.mapIsModified()]).toEqual(['Harbour', true])
  // The half-finished save must not leave its files behind in the folder for unfinished work.
  expect(await files.list(unfinishedFolder)).toEqual([])
})

test('a cancelled tool gives the map back as it was, unmodified and without closing its data', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  // Kept as objects, not as text, for the comparison by identity below.
  const layers = session.document?.layers
  const before = await map.mapToXml()
  setBackground('#444444')
  session.change((document) => ({ ...document, layers: [] }))
  const close = vi.spyOn(data, 'closeDatasource')
  // Without a text there is nothing to go back to, so the answer is false and the restore on the
  // next line still has its work to do.
  expect(await map.mapFromXml(undefined)).toBe(false)
  expect(await map.mapFromXml(before)).toBe(true)
  // The text is the one of the saved map, so going back to it also takes away the mark of being
  // changed.
  expect([await map.mapIsModified(), await map.mapToXml()]).toEqual([false, before])
  // toBe asks for the same object, not an equal one: a layer that comes back unchanged keeps its
  // identity, although the document had no layers in between.
  expect(session.document?.layers[0]).toBe(layers?.[0])
  expect(close).not.toHaveBeenCalled()
})

test('a map written to any place opens again with its data', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  // Older maps have kept the text of their system, which says nothing of where its datum lies.
  const definition =
    'PROJCS["Belge_Lambert_1972",GEOGCS["GCS_Belge_1972",DATUM["D_Belge_1972",SPHEROID["International_1924",6378388,297]],PRIMEM["Greenwich",0],UNIT["Degree",0.0174532925199433]],PROJECTION["Lambert_Conformal_Conic"],PARAMETER["False_Easting",150000.013],UNIT["Meter",1]]'
  // The system gets a name and a text but no code. Opening the file has to recognise it, which the
  // expected code 31370 at the end shows.
  session.change((document) => ({ ...document, crs: { name: 'Belge_Lambert_1972', definition } }))
  // This place is outside the account's folders, and the link to Survey must still lead to the
  // same datasource after the restart.
  await map.saveMapToXML('/Quorvi/Out/Harbour.xml')
  start()
  expect(await map.openMapFromXML('/Quorvi/Out/Harbour.xml')).toBe(true)
  expect([session.path('Survey'), (await map.getMapInfo()).missing]).toEqual([server, []])
  expect(session.document?.crs.code).toBe(31370)
})

test('a map of a plan goes to the system that the plan is told, at once or when it opens again', async () => {
  const plan = { path: server, dataset: 'Plan' }
  await data.openDatasource(server)
  const at = { geometry: { type: 'Point' as const, coordinates: [3500000, 5540407] }, values: {} }
  await data.createDataset(server, { name: 'Plan', type: DatasetType.POINT, crs: unknownSystem }, [at])
  await map.openDatasourceWithName(survey, 'Plan')
  await map.saveMapName('Harbour')
  const process = createOProcess(session, vi.fn())
  // Here the open map learns of the new system at once, as the change goes through the session.
  await process.setPrjCoordSys('Survey', 'Plan', 31467)
  // The system is assigned, not converted to: the centre keeps the numbers 3500000 and 5540407.
  // Nor does this count as a change of the map that somebody has to save.
  const placed = { crs: { code: 31467 }, view: { center: [3500000, 5540407] } }
  expect([session.document, session.modified]).toMatchObject([placed, false])
  // Takes the system away again in the data alone, so the reopened map falls back to the local
  // plane: it follows its dataset.
  await data.setSystem(plan, unknownSystem)
  await map.closeMap()
  await map.openMapByName('Harbour')
  expect(session.document?.crs.name).toBe('Local plane')
  // Told through the data this time, behind the open map's back, so the map can learn of it when
  // it opens again and not before.
  await data.setSystem(plan, (await Systems.open()).ofCode(31467)!)
  await map.closeMap()
  await map.openMapByName('Harbour')
  expect(session.document).toMatchObject(placed)
})

test('a map whose data are gone opens with the rest and says what is missing', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  await map.closeMap()
  await session.closeDatasource('')
  await data.deleteDatasource(server)
  start()
  // Opening with missing data is expected to warn; the warning is silenced to keep it out of the
  // test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(await map.openMapByName('Harbour')).toBe(true)
  // When the whole datasource is gone, one entry with its alias stands for it, without a dataset.
  // The layer stays in the map all the same.
  expect(await map.getMapInfo()).toEqual({ name: 'Harbour', missing: [{ alias: 'Survey' }] })
  expect(layerNames()).toEqual(['Hydrants@Survey'])
})

test('a map whose dataset has gone names it, keeps its layer when it is saved, and shows it once it is back', async () => {
  for (const dataset of [0, 1]) await map.openDatasourceWithIndex(survey, dataset)
  await map.saveMapName('Harbour')
  // Closes before it opens, so that the list of missing data is worked out anew each time.
  const open = async () => {
    await map.closeMap()
    await map.openMapByName('Harbour')
    return (await map.getMapInfo()).missing
  }
  const before = layerNames()
  await data.deleteDataset(server, 'Hydrants')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(await open()).toEqual([{ alias: 'Survey', dataset: 'Hydrants' }])
  // The critical step: saving while Hydrants is missing must write its layer too, or the map would
  // lose it for good.
  await map.saveMap()
  // The new dataset has the old name and no features. That is enough, as the layer finds its data
  // by alias and dataset name.
  await data.createDataset(server, { name: 'Hydrants', type: DatasetType.POINT, crs: wgs84 })
  expect(await open()).toEqual([])
  expect(layerNames()).toEqual(before)
})

test('marks that were deleted leave the maps that showed them, and none of these misses them', async () => {
  const marks = createTaggingOperations(session)
  await map.openDatasourceWithIndex(survey, 0)
  for (const name of ['Default_Tagging', 'Kerbs']) await marks.newTaggingDataset(name, 'anna')
  await map.saveMapName('Harbour')
  await map.closeMap()
  // Deleted after the save, so the map file still names Kerbs. Unlike the lost Hydrants above, a
  // lost dataset of marks is dropped from the layers and not reported as missing.
  await data.deleteDataset(`${anna}/Data/Label/Label_anna#.pqb`, 'Kerbs')
  await map.openMapByName('Harbour')
  expect([layerNames(), (await map.getMapInfo()).missing]).toEqual([
    ['Default_Tagging@Label_anna#', 'Hydrants@Survey'],
    [],
  ])
})

test('marks that are made on a saved map go along when it is handed over, though nobody saved it again', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  await createTaggingOperations(session).newTaggingDataset('Default_Tagging', 'anna')
  const geometry = { type: 'Point' as const, coordinates: [8, 50] }
  // Without a mark the layer wouldn't reach the exported file, since empty layers of marks are
  // left out there.
  await editorOf(session).add('Default_Tagging@Label_anna#', { geometry, values: {} })
  // Adding the layer and the mark doesn't make the map modified, so nobody would be asked to save
  // it before it closes. The export, made from the closed map, must contain the layer
  // nevertheless.
  expect(await map.mapIsModified()).toBe(false)
  await map.closeMap()
  await map.exportWorkspace(['Harbour'], '/Quorvi/Out/Harbour.ovwu')
  const { maps } = workspaceFromXml(await files.readText('/Quorvi/Out/Harbour.ovwu'), '/Quorvi/Out')
  expect(maps[0]?.document.layers.map(({ name }) => name)).toEqual([
    'Default_Tagging@Label_anna#',
    'Hydrants@Survey',
  ])
})

test('marks that are made in a hidden layer are seen from then on, also where nobody saved the map again', async () => {
  const layer = 'Default_Tagging@Label_anna#'
  await map.openDatasourceWithIndex(survey, 0)
  await createTaggingOperations(session).newTaggingDataset('Default_Tagging', 'anna')
  await createLayerOperations(session).setLayerVisible(layer, false)
  await map.saveMapName('Harbour')
  const isVisible = () => session.document!.layers.find(({ name }) => name === layer)!.visible
  // Shows first that the hidden state was really saved; otherwise the visible layer at the end
  // would prove nothing.
  await map.openMapByName('Harbour')
  expect(isVisible()).toBe(false)
  await editorOf(session).add(layer, { geometry: { type: 'Point', coordinates: [8, 50] }, values: {} })
  expect([isVisible(), await map.mapIsModified()]).toEqual([true, false])
  // The map is opened again without a save in between, so the layer's visibility has to come from
  // what was kept when the mark was added.
  await map.openMapName('Harbour')
  await map.openMapByName('Harbour')
  expect(isVisible()).toBe(true)
})

test('a map whose layer tells of a field that has gone, or chooses by it, opens and names it', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  const classes = { scheme: { kind: 'distinct', colors: ['#112233'] }, items: [] } as const
  const theme = { kind: 'unique', field: 'Depth', classes } as const
  // Hydrants was created without fields, so Depth from the theme and Owner from the filter don't
  // exist. OvID stands in the same filter and must not be reported.
  const told = { theme, filter: 'OvID > 1 and Owner = 1', caption: 'Old wells' }
  session.change((document) => ({
    ...document,
    layers: document.layers.map((layer) => (layer.kind === 'vector' ? { ...layer, ...told } : layer)),
  }))
  await map.saveMapName('Harbour')
  await map.closeMap()
  expect(await map.openMapByName('Harbour')).toBe(true)
  const layer = { alias: 'Survey', dataset: 'Hydrants', caption: 'Old wells' }
  // One entry for each missing field, the theme's before the filter's, with the caption so that
  // the layer can be told to the user.
  expect((await map.getMapInfo()).missing).toEqual([
    { ...layer, field: 'Depth' },
    { ...layer, field: 'Owner' },
  ])
})

test('a map added to the open one keeps its data apart from others of the same alias', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.openDatasourceWithIndex({ server: '', engineType: 228, alias: 'OSM' }, 0, false)
  await map.saveMapName('Harbour')
  await map.closeMap()
  await session.closeDatasource('')
  const other = `${anna}/Data/Datasource/Other.pqb`
  await data.createDatasource(other)
  await data.openDatasource(other)
  await data.createDataset(other, { name: 'Hydrants', type: DatasetType.POINT, crs: wgs84 })
  // Other.pqb now holds the alias Survey and has a dataset Hydrants as well, so neither name alone
  // tells the two sources apart.
  await map.openDatasourceWithIndex({ ...survey, server: other }, 0)
  expect(await map.addMap('Harbour')).toBe(true)
  expect(await map.addMap('Harbour')).toBe(true)
  // Harbour's source becomes Survey_1, as Survey is taken by Other.pqb. The second time the same
  // file keeps that alias, and its layer becomes Hydrants#1 to stay unique. The OSM layer is there
  // once and lies at the bottom.
  expect(layerNames()).toEqual([
    'Hydrants#1@Survey_1',
    'Hydrants@Survey_1',
    'Hydrants@Survey',
    'Standard@OSM',
  ])
  expect(session.path('Survey_1')).toBe(server)
  await expect(map.addMap('Nothing')).rejects.toThrow('no map "Nothing"')
})

test('an alias that other data have by now is another one, and saved animations still know the layers', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  start()
  const other = `${anna}/Data/Datasource/Other.pqb`
  await data.createDatasource(other)
  // Occupies the alias before the map opens, with a file other than the one the map was saved
  // with.
  await session.openDatasource('Survey', other)
  await map.openMapByName('Harbour')
  // Alias and caption follow the new Survey_1, while the layer's name stays as it was saved,
  // because animations refer to layers by that name.
  expect(session.document!.layers).toMatchObject([
    { name: 'Hydrants@Survey', caption: 'Hydrants@Survey_1', alias: 'Survey_1' },
  ])
})

test('a map without data looks where the first map does that is added, and stays there', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  await map.openDatasourceWithName(survey, 'Roads')
  const look = (center: Position) =>
    session.change((document) => ({ ...document, view: { ...document.view, center } }))
  // Harbour was saved at its data, around 8.5, 50.5. Streets is saved looking elsewhere, so the
  // result tells whose view was taken.
  look([3, 4])
  await map.saveMapName('Streets')
  session.replace({ ...newMap(), crs: wgs84 })
  // The first map added to the empty one sets the view; the second finds data there already and
  // must leave it alone.
  for (const name of ['Harbour', 'Streets']) await map.addMap(name)
  expect(session.document?.view.center).toEqual([8.5, 50.5])
})

test('marks that were saved below a theme lie on top when the map opens, which is no change of it', async () => {
  // The alias makes these layers count as marks; the file is the ordinary Survey.pqb.
  const marks = { ...survey, alias: 'Label_anna#' }
  await map.openDatasourceWithName(marks, 'Hydrants')
  await map.openDatasourceWithName(survey, 'Roads')
  await map.openDatasourceWithName(survey, 'Hydrants')
  // Puts the marks at the bottom. On opening they move to the top, and the other two keep their
  // order, Roads above Hydrants.
  session.change((document) => ({ ...document, layers: document.layers.toReversed() }))
  await map.saveMapName('Harbour')
  await map.closeMap()
  await map.openMapByName('Harbour')
  expect(layerNames()).toEqual(['Hydrants@Label_anna#', 'Roads@Survey', 'Hydrants@Survey'])
  expect(session.modified).toBe(false)
})

test('a map added to the open one does not bring the marks that are shown already', async () => {
  await map.openDatasourceWithIndex({ ...survey, alias: 'Label_anna#' }, 0)
  await map.saveMapName('Harbour')
  // The answer is true although no layer is added. Ordinary data would come a second time under a
  // new name such as Hydrants#1.
  expect(await map.addMap('Harbour')).toBe(true)
  expect(layerNames()).toEqual(['Hydrants@Label_anna#'])
})

test('marks go along with an exported map, but no layer in which nobody has made any', async () => {
  // An export copies the datasource as a file, and the file store has none at this path until
  // something is written there.
  await files.write(server, 'as the device copies it')
  const marks = { ...survey, alias: 'Label_ben#' }
  await map.openDatasourceWithName(marks, 'Roads')
  await map.openDatasourceWithName(marks, 'Hydrants')
  await map.saveMapName('Harbour')
  const target = `${anna}/Data/Temp/Out/Out.oxwu`
  await map.exportWorkspace(['Harbour'], target)
  // Leaving out the empty Roads concerns the exported file; the open map keeps both layers.
  expect(layerNames()).toHaveLength(2)
  expect(await files.readText(target)).toContain('Hydrants@Label_ben#')
  expect(await files.readText(target)).not.toContain('Roads@Label_ben#')
})

test('whoever exports a map hears which of its data were deleted, but misses no deleted marks', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (const dataset of [0, 1]) await map.openDatasourceWithIndex(survey, dataset)
  await createTaggingOperations(session).newTaggingDataset('Kerbs', 'anna')
  await map.saveMapName('Harbour')
  await map.closeMap()
  await session.closeDatasource('')
  const label = `${anna}/Data/Label/Label_anna#.pqb`
  for (const [path, dataset] of [
    [server, 'Hydrants'],
    [label, 'Kerbs'],
  ] as const) {
    // The session has closed these datasources, so each is opened for the deletion alone and
    // closed again before the export.
    await data.openDatasource(path)
    await data.deleteDataset(path, dataset)
    await data.closeDatasource(path)
  }
  const target = '/Quorvi/Out/Harbour.ovwu'
  const tellMissing = vi.fn()
  await map.exportWorkspaceByMap('Harbour', target, { tellMissing })
  expect(await files.readText(target)).not.toContain('Kerbs')
  await data.deleteDatasource(server)
  await map.exportWorkspace(['Harbour'], target, true, { tellMissing })
  // Each export tells once: first the dataset that is gone, then, with the whole datasource
  // deleted, its alias alone. Kerbs appears in neither call, as lost marks are no loss to whoever
  // receives the map.
  expect(tellMissing.mock.calls).toEqual([
    [[{ alias: 'Survey', dataset: 'Hydrants' }], 0],
    [[{ alias: 'Survey' }], 0],
  ])
})

test('a map of the guest saved by another account takes its data along, and undo goes on there', async () => {
  const guest = '/Quorvi/User/Customer/Data/Datasource/Survey.pqb'
  await files.write(guest, 'as the device copies it')
  await data.createDatasource(guest)
  // The datasource is still empty, so no dataset is chosen with -1; opening it allows the dataset
  // to be created next.
  await map.openDatasourceWithIndex({ ...survey, server: guest }, -1)
  await data.createDataset(guest, { name: 'Hydrants', type: DatasetType.POINT, crs: wgs84 })
  await map.openDatasourceWithIndex({ ...survey, server: guest }, 0)
  await editorOf(session).add('Hydrants@Survey', { geometry: null, values: {} })
  await map.saveMapName('Hydrants')
  const link = session.document?.datasources[0]
  // The link now leads to anna's folder instead of the guest's, under the same alias.
  expect(link).toEqual(survey)
  expect(await files.readText(server)).toBe('as the device copies it')
  await session.history.undo()
  // The file store took the copy, but the data store still has anna's own hydrants 1 and 2 at this
  // path. The feature added to the guest's dataset was number 1, and undo removes number 1 here.
  // So the history has moved to the new path along with the map.
  expect((await data.features({ path: server, dataset: 'Hydrants' }, [1, 2])).map(({ id }) => id)).toEqual([
    2,
  ])
})

test('a map of the guest whose data are gone can still be saved, and opens again', async () => {
  await data.createDatasource('/Quorvi/User/Customer/Data/Datasource/Lost.pqb')
  await map.openDatasourceWithIndex(survey, 0)
  // No alias is given, so the file's name, Lost, becomes the alias. There is no dataset to show
  // either, which is why the link is put into the document by hand.
  await map.openDatasourceWithIndex({ server: '/Quorvi/User/Customer/Data/Datasource/Lost.pqb' }, -1)
  const link = { alias: 'Lost', server: session.path('Lost')!, engineType: 219 }
  session.change((document) => ({ ...document, datasources: [...document.datasources, link] }))
  // There is no file at the guest's path that could be copied, and the save must go through
  // regardless.
  await map.saveMapName('Harbour')
  start()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(await map.openMapByName('Harbour')).toBe(true)
  expect(await map.getMapInfo()).toEqual({ name: 'Harbour', missing: [{ alias: 'Lost' }] })
})

// 116.4 and 39.9 fit longitude and latitude, so that plan is taken for WGS 84. 500000 is far
// beyond 180 degrees, so the other one gets a local plane.
test.each([
  [[500_000, 5_500_000], [500_000, 5_500_000], 'Local plane'],
  [[116.4, 39.9], [116.4, 39.9], 'WGS 84'],
])(
  'a plan at %s without a coordinate system has a map of its own, and lies as it is in others',
  async (at, center, system) => {
    const plan = { path: server, dataset: 'Plan' }
    await data.openDatasource(server)
    await data.createDataset(server, {
      name: 'Plan',
      type: DatasetType.POINT,
      crs: { name: '', definition: '' },
    })
    await data.append(plan, [{ geometry: { type: 'Point', coordinates: at }, values: {} }])
    await map.openDatasourceWithName(survey, 'Plan')
    expect(session.document).toMatchObject({ crs: { name: system }, view: { center } })
    await map.closeMap()
    await map.openDatasourceWithName(survey, 'Hydrants')
    await map.openDatasourceWithName(survey, 'Plan')
    // A window of one unit to each side of the point, from 499999 to 500001 in x for the first
    // plan.
    const view = {
      bounds: { left: at[0]! - 1, right: at[0]! + 1, bottom: at[1]! - 1, top: at[1]! + 1 },
      pixel: 1,
    }
    const block = await data.view(plan, { ...view, crs: wgs84 })
    // The view asks for WGS 84, yet the numbers come back as they were stored: without a known
    // system nothing is converted, not even 500000.
    expect([...block.coordinates]).toEqual(at)
    const layers = createLayerOperations(session)
    expect(await layers.setLayerFullView('Plan@Survey')).toBe(true)
    expect(session.document?.view.center).toEqual(center)
  },
)

test('an export leaves out the layers it is told to, and the import answers the new names', async () => {
  await files.write(server, 'as the device copies it')
  await map.openDatasourceWithIndex(survey, 0)
  await map.openDatasourceWithIndex({ server: '', engineType: 228, alias: 'OSM' }, 0, false)
  await map.saveMapName('Harbour')
  const target = `${anna}/Data/Temp/Out/Out.oxwu`
  // Index 1 is the OSM layer, below Hydrants. With it goes its datasource, so the file lists
  // Survey alone, now lying beside the workspace.
  expect(await map.exportWorkspace(['Harbour'], target, true, { notExport: { Harbour: [1] } })).toBe(true)
  expect(await map.getLocalWorkspaceInfo(target)).toEqual({
    maps: ['Harbour'],
    scenes: [],
    datasources: [{ ...survey, server: `${anna}/Data/Temp/Out/Survey.pqb` }],
  })
  // The account has a Harbour already, hence the number.
  expect(await map.importWorkspaceInfo({ server: target })).toEqual(['Harbour_1'])
  // The blanks around the wanted name are cut off.
  expect(await map.importWorkspaceInfo({ server: target, mapName: ' Quay ' })).toEqual(['Quay'])
  // With false the map goes to the guest's folder, where Harbour is still free.
  expect(await map.importWorkspaceInfo({ server: target }, '', false)).toEqual(['Harbour'])
  expect(await files.exists('/Quorvi/User/Customer/Data/Map/Harbour.xml')).toBe(true)
  const network = `${anna}/Data/Temp/Out/town.onm`
  await files.write(network, 'ways')
  expect(await map.copyNaviRuzFile([network])).toBe(true)
  expect(await files.readText(`${anna}/Data/Datasource/town.onm`)).toBe('ways')
  await map.openWorkspace({ server: target })
  expect(await map.getMaps()).toEqual([{ name: 'Harbour' }])
  // The workspace keeps a map that was saved from it.
  session.setAccount('/Quorvi/User/ben')
  // The account is ben's from here on. Copying a datasource file doesn't fill the data store, so
  // his Survey has to be created there for the saved map to open it.
  await data.createDatasource('/Quorvi/User/ben/Data/Datasource/Survey.pqb')
  await map.openMapByIndex(0)
  expect(await map.saveMapName('Harbour')).toBe('Harbour')
  expect(await map.saveWorkspace()).toBe(true)
  expect(await map.getMapsByFile(target)).toEqual(['Harbour'])
  // A map's own file is XML as well, but not a workspace, and is turned down with an error.
  await expect(map.openWorkspace({ server: `${anna}/Data/Map/Harbour.xml` })).rejects.toThrow(
    'not a <workspace>',
  )
})

test('a map that is given away under another name bears it there', async () => {
  await files.write(server, 'as the device copies it')
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  const target = `${anna}/Data/Temp/Out/Out.oxwu`
  await map.exportWorkspace(['Harbour'], target, true, { names: { Harbour: 'Old port' } })
  expect(await map.importWorkspaceInfo({ server: target })).toEqual(['Old port'])
  // The other name goes into the exported file; the open map keeps its own.
  expect(await map.getMapName()).toBe('Harbour')
})

test('a workspace that is saved keeps what nobody has changed, also beside maps and data of the same names', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  await map.saveMapName('Harbour')
  const folder = `${anna}/Data/Works`
  const document = {
    ...session.document!,
    datasources: [{ ...survey, server: `${folder}/Survey.pqb` }],
    settings: { ...session.document!.settings, background: '#123456' },
  }
  // Two maps share one datasource and one set of symbols, and the first has the name of a map in
  // the account. None of this may get mixed up when the workspace is written.
  const maps = ['Harbour', 'Quay'].map((name) => ({
    document: { ...document, name },
    symbols: '~[map]/symbols',
  }))
  const works = { maps, scenes: ['Hall'] }
  await files.write(`${folder}/Survey.pqb`, 'of the workspace')
  await files.write(`${folder}/Works.ovwu`, workspaceToXml(works, folder))
  // The same file name with another text, so the last check can tell whose datasource a map links
  // to.
  await files.write(server, 'of the account')

  await map.openWorkspace({ server: `${folder}/Works.ovwu` })
  expect(await map.saveWorkspace()).toBe(true)
  expect(await map.saveWorkspaceWithInfo({ server: `${folder}/Copy.ovwu` })).toBe(true)
  for (const name of ['Works', 'Copy'])
    expect(workspaceFromXml(await files.readText(`${folder}/${name}.ovwu`), folder)).toEqual(works)

  // Opens the account's Harbour, which then takes the place of the workspace's map of that name.
  // Quay, which nobody opened, stays as it was.
  await map.openMapName('Harbour')
  await map.saveWorkspace()
  const saved = workspaceFromXml(await files.readText(`${folder}/Works.ovwu`), folder)
  expect(saved).toMatchObject({ maps: [{ document: { name: 'Harbour' } }, maps[1]], scenes: ['Hall'] })
  const texts = saved.maps.map((each) => files.readText(each.document.datasources[0]!.server))
  // The folder had a Survey.pqb already, so the account's one must lie beside it under another
  // path; with a shared path both texts would be equal.
  expect(await Promise.all(texts)).toEqual(['of the account', 'of the workspace'])
})

test('a workspace saved into another folder takes its scenes along, and what belongs to maps that aren’t open', async () => {
  const [folder, other] = [`${anna}/Data/Works`, `${anna}/Data/Copies`]
  const link = { ...survey, server: `${folder}/Survey.pqb` }
  const quay = { ...newMap('Quay'), datasources: [link] }
  const layers = [newLayer(quay, 'Survey', { name: 'Roads', type: DatasetType.LINE })]
  const maps = [{ document: { ...quay, layers }, symbols: '~[map]/symbols', template: '~[map]/Survey.xml' }]
  await files.write(`${folder}/Works.ovwu`, workspaceToXml({ maps, scenes: ['Hall'] }, folder))
  const hall: SceneDocument = {
    name: 'Hall',
    camera: { x: 0, y: 0, z: 9, heading: 0, pitch: 0 },
    base: 0,
    layers: [],
    marks: [],
    routes: [],
  }
  await writeScene(files, `${folder}/Works.ovwu`, hall)
  // Each file contains its own relative name, so the texts read at the end show which file was
  // copied where. The picture isn't named in the map's entry and has to come along with its
  // folder.
  for (const name of ['Survey.pqb', '~[map]/symbols.sym', '~[map]/Survey.xml', '~[map]/media/pump.jpg'])
    await files.write(`${folder}/${name}`, name)
  // A foreign file under the same name in the target folder: the workspace's datasource has to get
  // another name there, and this text must survive.
  await files.write(`${other}/Survey.pqb`, 'of somebody else')

  await map.openWorkspace({ server: `${folder}/Works.ovwu` })
  await map.saveWorkspaceWithInfo({ server: `${other}/Works.ovwu` })
  // The old folder goes before anything is read, so a link that still led there would fail.
  await files.remove(folder)
  const saved = workspaceFromXml(await files.readText(`${other}/Works.ovwu`), other)
  const [{ document, symbols, template }] = saved.maps
  const parts = [`${symbols}.sym`, template, '~[map]/media/pump.jpg'].map((name) => `${other}/${name}`)
  const texts = [document.datasources[0].server, ...parts, `${other}/Survey.pqb`]
  expect(await Promise.all(texts.map((path) => files.readText(path)))).toEqual([
    'Survey.pqb',
    '~[map]/symbols.sym',
    '~[map]/Survey.xml',
    '~[map]/media/pump.jpg',
    'of somebody else',
  ])
  // The scene is stored apart from the workspace's own text, so it is read through the new
  // workspace path.
  expect(await readScene(files, `${other}/Works.ovwu`, saved.scenes[0])).toEqual(hall)
})
