/*
 * Drives importReceived from a stored chat message to the calls that reach the engine, with the
 * device in memory and both engine services faked. The fakes keep their state in the lists
 * datasets, marks and shownMarks, which are emptied or reset before each test. So a name that one
 * import has taken is no longer free for the next one within the same test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EngineType } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { getFriend, type MessageEnvelope, MsgConstant } from '@/conversation'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { lastName } from '@/platform/files/path'
import type { Channel } from '@/platform/worker/channel'
import { setUsers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { importReceived } from './importReceived'

// Every question is answered with yes, so each import goes through without a user.
vi.mock('../asks', () => ({ asks: async () => true }))
vi.mock('@/screens/map/toolbar/tools/addData/makeNewestCurrent', () => ({
  makeNewestCurrent: async () => {},
}))

const device = new DeviceFiles(memoryStore(10_000_000))
let datasets: string[]
let calls: unknown[][]
let marks: string[]
/** Those that lie on the open map. */
let shownMarks: string[]

beforeEach(async () => {
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  await store.dispatch(setUsers([{ userType: 'common_user', userName: 'ann', userId: '1', nickname: 'Ann' }]))
  // Without this, importReceived would turn to opening a map before it looks at any layer or
  // dataset.
  GLOBAL.coworkMode = true
  // The receiver has wells of the same name.
  datasets = ['Wells']
  marks = []
  shownMarks = []
  // push answers the new length, so "> 0" records the name and reports success in one go.
  fakeService('ODatasource', {
    getDatasources: () => [{ alias: 'Town', server: '/Town.pqb', engineType: EngineType.PQB }],
    isAvailableDatasetName: (_: string, name: string) => !datasets.includes(name),
    importDatasetFromGeoJson: (_: string, name: string) => datasets.push(name) > 0,
    importMarks: (from: string) => marks.push(lastName(from)) > 0,
  })
  // Whatever layer is read, it names Wells in Town. Its data are therefore sought in a message
  // with the file Wells.zip and the alias Town.
  calls = fakeService('OMap', {
    isAnyMapOpened: () => true,
    getXMLLayerData: () => ({ alias: 'Town', dataset: 'Wells' }),
    insertXMLLayer: () => true,
    openTaggingDataset: () => shownMarks.push(...marks) > 0,
  })
  // The datasource's file has to exist, else the import would create Town again.
  await device.write('/Town.pqb', 'data')
  await device.write('/made/Wells.json', '{"geometry":{"type":"Point"}}')
  await device.write('/made/Wells.xml', '<layer/>')
  for (const kind of ['json', 'xml'])
    if (!(await device.exists(`/${kind}.zip`))) await device.zip([`/made/Wells.${kind}`], `/${kind}.zip`)
})

/** Keeps a message of somebody who shares, and answers how to import what it has brought. */
function receive(from: string, type: number, filePath: string) {
  // With progress at 100 and a path that exists, the file counts as here and nothing is fetched.
  const file = { fileName: 'Wells.zip', fileSize: 5, filePath, progress: 100, datasourceAlias: 'Town' }
  const user = { id: from, name: from, groupID: from }
  const msgId = getFriend().getMsgId(from)
  const envelope = { type: MsgConstant.MSG_SINGLE, user, time: 1000, message: { type, message: file } }
  getFriend().storeMessage(envelope as MessageEnvelope, from, msgId)
  // The message is read when the import runs, so it carries what earlier imports have noted on it.
  return () => importReceived(from, getFriend().getMsgByMsgId(from, msgId)!)
}
/**
 * After the method's name come the index, the layer's text and then the place of its data.
 */
const inserted = () => calls.filter(([name]) => name === 'insertXMLLayer').map((call) => call[3])

// The first layer brings its data in as Wells_1, since Wells is taken, and notes that on the
// data's message. The second finds the note and imports nothing. Taking the data by hand imports
// them anew as Wells_2 and replaces the note, so the third layer shows Wells_2.
test('a layer shows the data that were shared beside it, which come in once whatever is taken first', async () => {
  const takeData = receive('bo', MsgConstant.MSG_DATASET, '/json.zip')
  const takeLayer = receive('bo', MsgConstant.MSG_LAYER, '/xml.zip')
  await takeLayer()
  await takeLayer()
  expect(datasets).toEqual(['Wells', 'Wells_1'])
  await takeData()
  await takeLayer()
  const own = (dataset: string) => ({ alias: 'Town', dataset })
  expect(inserted()).toEqual(['Wells_1', 'Wells_1', 'Wells_2'].map(own))
  // Without data it shows what the receiver has.
  await receive('cy', MsgConstant.MSG_LAYER, '/xml.zip')()
  expect(inserted().at(-1)).toBeUndefined()
})

// A plain file goes through importOwn, which opens the marks' dataset after the import; the fake
// then copies the imported names to shownMarks.
test('marks that come beside an open map are shown on it', async () => {
  await device.write('/made/Kerbs.pqb', 'marks')
  await device.zip(['/made/Kerbs.pqb'], '/marks.zip')
  await receive('bo', MsgConstant.MSG_FILE, '/marks.zip')()
  expect(shownMarks).toEqual(['Kerbs.pqb'])
})
