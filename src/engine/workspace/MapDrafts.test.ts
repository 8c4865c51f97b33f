/*
 * Plays through what becomes of unsaved map changes when a page dies, using stores in memory. A
 * death is a new session with new workspace operations over the same `data`, `files`, `givenUp`
 * and `places`; whatever else the old page knew is lost. Tests change the map, call `leave` to
 * have waiting changes written without the usual second of rest, then restart and look at what is
 * offered. The variables are shared by all tests and filled anew before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Http } from '@/platform/http'
import { type KeyValueStore, memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { storeDrafts } from '../ar/Draft'
import { DatasetType } from '../codes/DatasetType'
import { Collector } from '../collect/Collector'
import { DataFiles } from '../data/DataFiles'
import { memoryStore as dataStore } from '../data/storage/memoryStore'
import { editorOf } from '../edit/Editor'
import { wgs84 } from '../geometry/crs'
import { createRoadCollecting } from '../services/roadCollecting'
import { createWorkspaceOperations } from '../services/workspace'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { lookFrom } from '../session/place'

const anna = '/Quorvi/User/anna'
// Received from outside: a saved map would bring it home first.
const server = '/Quorvi/Cache/Received/Survey.pqb'
const survey = { server, engineType: 219, alias: 'Survey' }
const file = `${anna}/Data/Map/Harbour.xml`

let data: DataFiles
let files: DeviceFiles
let givenUp: KeyValueStore
let places: KeyValueStore
let session: Session
let map: ReturnType<typeof createWorkspaceOperations>
let leave: () => void

/** As after the page has died. */
async function start(module = 'MAP_EDIT') {
  session = createSession(data)
  session.setAccount(anna)
  const app = {
    onChange(listener: (isActive: boolean) => void) {
      // Every start puts the listener of its own page here, so `leave` after a restart no longer
      // reaches the page before.
      leave = () => listener(false)
      return () => {}
    },
  }
  map = createWorkspaceOperations(session, files, {} as Http, app, givenUp, places)
  await map.keepMapChanges(module)
}

async function restart(module?: string) {
  await start(module)
  // Changes of a map with a file are offered only while that map is open; those of a map without
  // one are found by the module alone.
  if (await files.exists(file)) await map.openMapByName('Harbour')
  return map.getUnfinishedMaps()
}

const paint = (background: string) =>
  session.change((document) => ({ ...document, settings: { ...document.settings, background } }))
const color = () => session.document?.settings.background

beforeEach(async () => {
  // Some tests below fake the clock or the timers and leave them so.
  vi.useRealTimers()
  data = new DataFiles(dataStore())
  files = new DeviceFiles(memoryStore())
  givenUp = memoryKeyValueStore()
  places = memoryKeyValueStore()
  await data.createDatasource(server)
  await data.openDatasource(server)
  await data.createDataset(server, { name: 'Hydrants', type: DatasetType.POINT, crs: wgs84 })
  await data.closeDatasource(server)
  await start()
})

async function saveHarbour() {
  await map.openDatasourceWithIndex({ server: '', engineType: 228, alias: 'OSM' }, 0)
  await map.saveMapName('Harbour')
}

async function deleteHarbour() {
  for (const path of [file, file.replace('.xml', '.exp')]) await files.remove(path)
  await map.forgetDeletedMap(file)
}

test('changes that nobody saved outlive the page, and the file stays as it was until they are saved', async () => {
  await saveHarbour()
  const before = await files.readText(file)
  paint('#111111')
  await map.openDatasourceWithIndex(survey, 0)
  // The change has started the timer, so going to the background records at once; with no timer
  // running it would write nothing.
  leave()

  const [left, ...others] = await restart()
  expect([left.name, left.path, others]).toEqual(['Harbour', file, []])
  expect([color(), session.modified]).toEqual(['#FFFFFF', false])
  await map.resumeMap(left.id)
  expect([color(), session.modified, session.path('Survey')]).toEqual(['#111111', true, server])
  expect(await files.readText(file)).toBe(before)

  // Resuming goes on with the same draft file instead of removing it, so a page that dies again
  // before saving loses nothing.
  const [again] = await restart()
  await map.resumeMap(again.id)
  // As the device copies it.
  await data.createDatasource(`${anna}/Data/Datasource/Survey.pqb`)
  await map.saveMap()
  expect(await restart()).toEqual([])
  expect([color(), session.document?.layers.length]).toEqual(['#111111', 2])
})

test('changes that gave a map another coordinate system are taken up where the map is looked at', async () => {
  await saveHarbour()
  session.change((document) => ({ ...document, crs: wgs84 }))
  leave()
  const [left] = await restart()
  // The reopened file is still in metres while the draft is in degrees. Resuming converts the
  // place looked at now: 1,113,194.908 / 111,319.49 = 10. Taken over as it is, the number would
  // lie far outside any longitude.
  lookFrom(session, { center: [1_113_194.908, 0] })
  await map.resumeMap(left.id)
  expect([session.document?.crs.code, session.document?.view.center[0]]).toEqual([4326, expect.closeTo(10)])
})

test('a map whose file is deleted while it is open is still there, to be saved again', async () => {
  await saveHarbour()
  await deleteHarbour()
  expect(session.modified).toBe(true)
  const [left] = await restart()
  await map.resumeMap(left.id)
  expect(session.document?.layers).toHaveLength(1)
  expect(await map.saveMapName('Harbour')).toBe('Harbour')
})

test('a map that never had a file is found by its module, and never takes the place of a saved one', async () => {
  await saveHarbour()
  await map.closeMap()
  await map.openDatasourceWithIndex(survey, 0)
  await map.keepMapChanges('MAP_EDIT', 'Quay')
  paint('#222222')
  leave()
  const before = await files.readText(file)

  // Another module isn't offered the draft, but must not remove it either: the next restart still
  // finds it.
  expect(await restart('MAP_THEME')).toEqual([])
  const [left] = await restart()
  expect([left.name, left.path]).toEqual(['Quay', ''])
  await map.resumeMap(left.id)
  expect([color(), session.modified, session.mapPath]).toEqual(['#222222', true, ''])
  expect(await map.saveMapName('')).toBe('Quay')
  expect(await files.readText(file)).toBe(before)
  expect(await restart()).toEqual([])
})

test('a map without a file on which only objects were drawn is there after the page has died', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  // What opening the datasource did to the map counts as saved from here on, so it can't be the
  // reason for a draft.
  session.markSaved('')
  await map.keepMapChanges('MAP_EDIT', 'Quay')
  await editorOf(session).add('Hydrants@Survey', {
    geometry: { type: 'Point', coordinates: [1, 2] },
    values: {},
  })
  leave()
  // Answers once the draft is written.
  await map.getUnfinishedMaps()
  expect((await restart()).map(({ name }) => name)).toEqual(['Quay'])
})

test.each([
  ['taken back', () => session.history.undo(), 0],
  ['given up with the map', () => map.closeMap(), 0],
  [
    'given up just before the page died, while the worker was busy',
    async () => {
      await map.getUnfinishedMaps()
      // This removal never ends and blocks the old page's queue. Only the note in `givenUp` tells
      // the next page, whose own removal is a real one again.
      vi.spyOn(files, 'remove').mockReturnValueOnce(new Promise(() => {}))
      await map.closeMap()
    },
    0,
  ],
  [
    'given up while their file could not go',
    async () => {
      await map.getUnfinishedMaps()
      const busy = new Error('busy')
      // Nor can it the next time.
      vi.spyOn(files, 'remove').mockRejectedValueOnce(busy).mockRejectedValueOnce(busy)
      await map.closeMap()
    },
    0,
  ],
  ['dropped after a restart', async () => map.discardMapChanges((await restart())[0].id), 0],
  [
    'saved just before the page died',
    async () => {
      // Answers once the draft is written.
      await map.getUnfinishedMaps()
      const [{ path }] = await files.list(`${anna}/Data/Drafts`)
      const draft = await files.readText(path)
      await map.saveMap()
      await restart()
      // Puts the draft back as if the page had died between saving and removing it. Its content
      // equals the saved map's, apart from the view, which isn't compared, so it is dropped.
      await files.write(path, draft)
    },
    0,
  ],
  [
    'left behind by a map that was deleted',
    async () => {
      await map.getUnfinishedMaps()
      // On this page the draft belongs to no open map, so forgetting the deleted file has to
      // discard it. Otherwise it would be offered for the new map, which gets the same path.
      await start()
      await deleteHarbour()
      await saveHarbour()
    },
    0,
  ],
  ['pushed aside by another map', () => map.openMapByName('Harbour'), 1],
  [
    'left, for somebody else to go on',
    async () => {
      // Leaving lets go of the draft file first, so closing finds nothing to give up. Closing
      // alone would discard the changes.
      expect(await map.leaveMapChanges()).toBe(true)
      await map.closeMap()
    },
    1,
  ],
  [
    'there while drawings of the camera were looked for',
    async () => {
      await map.getUnfinishedMaps()
      await storeDrafts(session, files)
    },
    1,
  ],
  ['waved aside, and followed by others', async () => [await restart(), paint('#444444')], 2],
])('changes that were %s are offered as often as they should', async (_, end, times) => {
  // With the clock standing still, two drafts of one case get their names from the same
  // millisecond and must still end up in different files.
  vi.useFakeTimers({ toFake: ['Date'] })
  await saveHarbour()
  paint('#333333')
  leave()
  await end()
  leave()
  expect(await restart()).toHaveLength(times)
})

test('changes that were left behind go on with a dataset under its new name', async () => {
  await map.openDatasourceWithIndex(survey, 0)
  paint('#333333')
  leave()
  await start()
  // The draft isn't resumed here, so the datasource is opened by hand for the renaming, which has
  // to reach the draft in its file.
  await session.openDatasource('Survey', server)
  const collector = new Collector(session, { position: {} as never, files })
  const hydrants = { datasourceName: 'Survey', datasetName: 'Hydrants' }
  await createRoadCollecting(session, collector, files as unknown as FileService).modifyDatasetName({
    ...hydrants,
    newDatasetName: 'Valves',
  })
  const [left] = await map.getUnfinishedMaps()
  await map.resumeMap(left.id)
  expect(session.document?.layers).toMatchObject([{ dataset: 'Valves' }])
})

test('a slider is written once it rests; damaged changes are let go of', async () => {
  await saveHarbour()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const write = vi.spyOn(files, 'write')
  // Twenty moves take 2000 ms, twice the rest, yet each one comes after 100 ms and starts the wait
  // again. The colours run from #000010 to #000029, so every move is a real change.
  for (let move = 0; move < 20; move++) {
    paint(`#0000${10 + move}`)
    vi.advanceTimersByTime(100)
  }
  expect(write).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  const [{ id }] = await restart()
  expect(write).toHaveBeenCalledTimes(1)

  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const whole = await files.readText(id)
  // Nothing at all and a cut text fail as JSON, `null` parses but has no document to read, and the
  // last is whole JSON around broken XML. Each has to end as unreadable and be removed, with the
  // saved map shown untouched.
  for (const damaged of ['', 'null', whole.slice(0, 200), whole.replace('<settings', '<')]) {
    await files.write(id, damaged)
    expect(await restart()).toEqual([])
    expect([color(), await files.exists(id)]).toEqual(['#FFFFFF', false])
  }
})
