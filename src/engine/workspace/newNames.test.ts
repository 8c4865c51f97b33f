/*
 * Tests that a new name for a dataset, field or datasource reaches whatever knew the former one,
 * even if the work stops halfway. Before each test, saved maps, a map draft, a track, an edit, a
 * picture draft and a scene are written that refer to the dataset Lanes. The tests use giveName or
 * leave notes by noteName, let finishNewNames go on as the next start would, and read the names
 * back. The datasets live in the test map's data and the documents in a memory store, so the two
 * can disagree.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileStore } from '@/platform/files/FileStore'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Http } from '@/platform/http'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { Collector } from '../collect/Collector'
import { journalLine, readJournal } from '../collect/Journal'
import { readDraft } from '../collect/pictureDrafts'
import { plainField } from '../data/plainField'
import type { DatasetRef } from '../data/types'
import { documentFromXml, documentToXml } from '../document/documentXml'
import type { VectorLayer } from '../document/types'
import { fieldPath, openTestMap, type TestMap } from '../edit/testMap'
import type { Geometry } from '../geometry/types'
import type { SceneDocument, SceneLayer } from '../scene/types'
import { createEditingOperations } from '../services/editing'
import { createWorkspaceOperations } from '../services/workspace'
import { createSession } from '../session/createSession'
import { finishNewNames } from './finishNewNames'
import { nameNotes, noteName } from './nameNotes'
import { giveName } from './newNames'
import { readSavedMap, writeSavedMap } from './savedMap'
import { addScenes, findScene, writeScene } from './sceneShelf'

const guest = '/Quorvi/User/Customer'
const left = {
  map: `${guest}/Data/Drafts/1.map`,
  track: `${guest}/Data/Tracks/1.track`,
  edit: `${guest}/Data/Edits/1.edit`,
  walk: `${guest}/Data/PictureDrafts/1.draft`,
}
const lanes = { path: fieldPath, dataset: 'Lanes' }
const renaming = (from: string, dataset: string) => ({
  move: { from: { path: fieldPath, dataset: from }, to: { dataset } },
})

let map: TestMap
let store: FileStore
let files: FileService

/** Two maps, a scene and work that was left show the lanes. */
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  map = await openTestMap([{ name: 'Lanes', type: DatasetType.LINE }])
  store = memoryStore()
  files = serviceOf(store)
  const datasources = [{ alias: 'Field', server: fieldPath, engineType: 219 }]
  const document = { ...map.session.document!, datasources }
  for (const name of ['Harbour', 'Quay']) await writeSavedMap(files, guest, { ...document, name })
  await files.write(left.map, JSON.stringify({ document: documentToXml(document, '/Quorvi') }))
  const place = { ...lanes, alias: 'Field' }
  const head = { ...place, mode: 1 as never, begun: 1 }
  const stores: Geometry[] = [{ type: 'Point', coordinates: [0, 0] }]
  // A line of recorded geometry follows the head, so that known can tell whether a move kept the
  // rest of the journal.
  await files.write(left.track, journalLine(head) + journalLine({ stores }))
  await files.write(
    left.edit,
    JSON.stringify({ begun: 1, objects: [{ ...place, before: null, after: null }] }),
  )
  await files.write(left.walk, `${JSON.stringify({ head: place })}\n`)
  const scene: SceneDocument = {
    ...{ name: 'Port', camera: { x: 0, y: 0, z: 0, heading: 0, pitch: 0 }, base: 0, marks: [], routes: [] },
    layers: [],
  }
  // The scene is added without layers first, because writeScene needs the workspace that findScene
  // answers for it.
  await addScenes(files, [scene], guest, 'Port.oxwu')
  const { workspace } = (await findScene(files, guest, 'Port'))!
  const look = { visible: true, selectable: true, color: '#112233', height: 1 }
  const layer: SceneLayer = { ...look, kind: 'regions', name: 'Lanes', source: { data: lanes } }
  await writeScene(files, workspace, { ...scene, layers: [layer] })
})

const serviceOf = (from: FileStore) => new DeviceFiles(from) as unknown as FileService

/** What all of them call the lanes. */
async function known(): Promise<string[]> {
  const maps = await Promise.all(
    ['Harbour', 'Quay'].map((name) => readSavedMap(files, `${guest}/Data/Map/${name}.xml`)),
  )
  const draft = JSON.parse(await files.readText(left.map))
  const shown = [...maps, documentFromXml(draft.document, '/Quorvi')].map(
    ({ layers }) => (layers[0] as VectorLayer).dataset,
  )
  const track = readJournal(await files.readText(left.track))!
  expect(track.stores).toHaveLength(1)
  const edit = JSON.parse(await files.readText(left.edit)).objects[0]
  const walk = readDraft(await files.readText(left.walk))!.head
  const { source } = (await findScene(files, guest, 'Port'))!.document.layers[0]!
  // Three maps and these four places make the seven names that the tests expect.
  const places: DatasetRef[] = [track.head, edit, walk, (source as { data: DatasetRef }).data]
  return [...shown, ...places.map(({ dataset }) => dataset)]
}

/** Files that take so many more steps. */
function dying(power: { left: number }): FileStore {
  // A changing call costs one step and fails once none is left: with 2, two calls pass and the
  // third throws. Calls that aren't listed below cost nothing.
  const spend = () => {
    if (power.left-- <= 0) throw new Error('The device is dead')
  }
  const steps = ['createFolder', 'write', 'moveFile', 'remove'] as const
  const change = (name: (typeof steps)[number]) => [
    name,
    async (...args: never[]) => {
      spend()
      return (store[name] as (...args: never[]) => unknown)(...args)
    },
  ]
  return { ...store, ...Object.fromEntries(steps.map(change)) }
}

/** The engine, started with these files, and all who keep something in them. */
function start(own: FileService) {
  const session = createSession(map.session.data)
  const app = { onChange: () => () => {} }
  const keys = memoryKeyValueStore
  const workspace = createWorkspaceOperations(session, own, {} as Http, app, keys(), keys())
  // giveName doesn't call moveEdits or moveTracks itself, as followAtRest does. These two are
  // therefore built on the session that datasetMoved gets.
  createEditingOperations(session, own)
  new Collector(session, { position: {} as never, files: own })
  return { session, workspace }
}

test('whatever moment the device dies at, everything calls a dataset alike after the next start', async () => {
  const { data } = map.session
  const ends = new Set<string>()
  let name = 'Lanes'
  // Each round allows one step more than the last, so that death moves on step by step, until a
  // run ends with power to spare.
  for (let steps = 0, isDone = false; !isDone; steps++) {
    const power = { left: steps }
    const next = `Lanes${steps}`
    // The dataset gets its name in the data, outside the file store, so this step is taken off the
    // same power by hand.
    const give = async () => {
      if (power.left-- <= 0) throw new Error('The device is dead')
      await data.renameDataset({ path: fieldPath, dataset: name }, next)
    }
    const own = serviceOf(dying(power))
    // A rejection means that the note or the name itself failed; a failure among those who follow
    // is logged by giveName and doesn't arrive here.
    await giveName(start(own).session, own, renaming(name, next), give).catch(() => {})
    // A step that fails takes the count below 0, so a count above 0 proves that none did.
    isDone = power.left > 0
    const { datasets } = await data.datasource(fieldPath)
    name = datasets[0]!.name
    files = serviceOf(store)
    // This is taken before the work is finished: "true 2" means that the data have the new name
    // while the documents disagree among themselves.
    ends.add(`${name === next} ${new Set(await known()).size}`)
    await finishNewNames(data, files)
    expect(await known()).toEqual(Array(7).fill(name))
    expect(await nameNotes(files)).toEqual([])
  }
  // It died before the name was given, after it, between two who follow, and not at all.
  expect([...ends].sort()).toEqual(['false 1', 'true 1', 'true 2'])
})

test.each([0, 20])(
  'a map whose first saving is %i steps ahead of a new name knows it, too',
  async (steps) => {
    const { session, workspace } = start(files)
    await workspace.openMapByName('Harbour')
    // The saving isn't awaited, so the rename can meet it under way; the loop lets 0 or 20 turns
    // of the microtask queue pass first.
    const saved = workspace.saveMapName('Mole')
    for (let step = 0; step < steps; step++) await Promise.resolve()
    await giveName(session, files, renaming('Lanes', 'Paths'), () =>
      session.data.renameDataset(lanes, 'Paths'),
    )
    await saved
    const { layers } = await readSavedMap(files, `${guest}/Data/Map/Mole.xml`)
    expect(layers).toMatchObject([{ dataset: 'Paths' }])
  },
)

// The columns are the renames that were noted, the name the dataset really has, and the name the
// documents should know in the end. Where the dataset has neither name of the note, as with Other,
// the documents keep Lanes.
test.each([
  [
    'was renamed again',
    [
      ['Lanes', 'Paths'],
      ['Paths', 'Ways'],
    ],
    'Ways',
    'Ways',
  ],
  ['never got its name', [['Lanes', 'Paths']], 'Lanes', 'Lanes'],
  ['was deleted', [['Lanes', 'Paths']], 'Other', 'Lanes'],
])('a note whose dataset %s does no harm, nor does one that is damaged', async (_, names, present, after) => {
  const { data } = map.session
  if (present !== 'Lanes') await data.renameDataset(lanes, present)
  // The first note is cut off and the second lacks what a move needs. Both must be gone in the
  // end, or they would come up again at the next start.
  await files.write('/Quorvi/NewNames/0.json', '{"account":')
  await files.write('/Quorvi/NewNames/1.json', '{"account":"x","name":{"move":{}}}')
  // Notes are named by the time, so a clock set one millisecond apart keeps them in order: Lanes
  // to Paths has to come before Paths to Ways.
  const at = vi.spyOn(Date, 'now')
  for (const [place, [from, to]] of names.entries()) {
    at.mockReturnValue(1e12 + place)
    await noteName(files, { account: guest, name: renaming(from!, to!) })
  }
  at.mockRestore()
  await finishNewNames(data, files)
  expect(await known()).toEqual(Array(7).fill(after))
  expect(await nameNotes(files)).toEqual([])
})

test('maps know after the next start how a field is called, that it has gone, and where a datasource lies', async () => {
  const { data } = map.session
  const harbour = async () => readSavedMap(files, `${guest}/Data/Map/Harbour.xml`)
  const before = await harbour()
  const layers = [{ ...(before.layers[0] as VectorLayer), filter: 'Width > 3' }]
  await writeSavedMap(files, guest, { ...before, layers })
  await data.addField(lanes, plainField('Metres', FieldType.DOUBLE))
  await noteName(files, { account: guest, name: { field: { of: lanes, from: 'Width', to: 'Metres' } } })
  await finishNewNames(data, files)
  expect((await harbour()).layers).toMatchObject([{ filter: '"Metres" > 3' }])
  await data.removeField(lanes, 'Metres')
  // Without "to" the note says that the field has gone, and a condition that rests on it is
  // emptied.
  await noteName(files, { account: guest, name: { field: { of: lanes, from: 'Metres' } } })
  await finishNewNames(data, files)
  expect((await harbour()).layers).toMatchObject([{ filter: '' }])

  const path = `${guest}/Data/Datasource/Town.pqb`
  await files.write(path, '')
  // Neither end names a dataset, so the move is that of the whole file: the alias stays and the
  // track keeps its dataset Lanes.
  await noteName(files, { account: guest, name: { move: { from: { path: fieldPath }, to: { path } } } })
  await finishNewNames(data, files)
  expect((await harbour()).datasources).toMatchObject([{ alias: 'Field', server: path }])
  expect(readJournal(await files.readText(left.track))?.head).toMatchObject({ ...lanes, path })
})
