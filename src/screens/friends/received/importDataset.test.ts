/*
 * Runs importDataset against an in-memory device and a faked ODatasource, and kindOfLines on lines
 * of GeoJSON made in place. The device outlives the single tests, while the list of recorded calls
 * starts afresh before each. The tests read that list to see where datasets went and which
 * datasources were created for them.
 */
import { beforeEach, expect, test } from 'vitest'
import { DatasetType, EngineType } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { importDataset, kindOfLines } from './importDataset'

const line = (type: string, properties?: object) => JSON.stringify({ geometry: { type }, properties })

test.each([
  ['points', ['Point', 'Point'], DatasetType.POINT],
  ['lines behind an object without a shape', ['', 'LineString'], DatasetType.LINE],
  ['regions, some of them in several parts', ['Polygon', 'MultiPolygon'], DatasetType.REGION],
  ['several kinds', ['Point', 'Polygon'], DatasetType.CAD],
  ['nothing', [], DatasetType.CAD],
])('an archive of %s is read as what it holds', (_, types, type) => {
  // The doubled line break leaves blank lines between the features, which must not end the
  // reading. MultiPolygon counts for nothing, so Polygon alone decides for a region.
  expect(kindOfLines(types.map((each) => `${line(each)}\n\n`).join('')).type).toBe(type)
})

const device = new DeviceFiles(memoryStore(10_000_000))
/**
 * The alias that datasourceFor keeps for the marks of the user "ann".
 */
const marks = 'Label_ann#'
let calls: unknown[][] = []

beforeEach(async () => {
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  await device.createFolder('/Quorvi/User/ann/Data/Datasource')
  await device.write('/made/Hydrants.json', line('Point', { name: 'North' }))
  if (!(await device.exists('/sent.zip'))) await device.zip(['/made/Hydrants.json'], '/sent.zip')
  // Town's server is a path that exists on the device, so it is used as it stands. Nothing is ever
  // written to /later.pqb, so Later is known by alias but has no file yet. The name Hydrants
  // counts as taken everywhere, which makes the import move on to Hydrants_1.
  calls = fakeService('ODatasource', {
    getDatasources: () =>
      [
        [marks, '/sent.zip'],
        ['Town', '/sent.zip'],
        ['Later', '/later.pqb'],
      ].map(([alias, server]) => ({ alias, server, engineType: EngineType.PQB })),
    isAvailableDatasetName: (_: string, name: string) => name !== 'Hydrants',
    createDatasource: () => true,
    openDatasource: () => true,
    importDatasetFromGeoJson: () => true,
  })
})

/**
 * Each call is the method's name followed by its arguments, so this keeps the alias and the
 * dataset's name.
 */
const imported = () =>
  calls.filter(([name]) => name === 'importDatasetFromGeoJson').map((call) => call.slice(1, 3))

/**
 * The number comes from the clock, so only the shape of the name can be checked.
 */
const newFile = expect.stringMatching(/import_\d+\.pqb$/)

// The last column lists the servers of created datasources: none for Town, a new file for the
// marks and for Harbour, and for Later the very path that the map already names.
test.each([
  ['beside a dataset of the same name', 'Town', 'Town', []],
  ['never among the user’s own marks', marks, `${marks}_1`, [newFile]],
  ['into a datasource of its own where there is none', 'Harbour', 'Harbour', [newFile]],
  ['where a layer that came first looks for them', 'Later', 'Later', ['/later.pqb']],
])('what others send goes %s', async (_, alias, target, made) => {
  expect(await importDataset('/sent.zip', alias, 'ann')).toMatchObject({
    alias: target,
    dataset: 'Hydrants_1',
  })
  expect(imported()).toEqual([[target, 'Hydrants_1']])
  const created = calls.filter(([name]) => name === 'createDatasource')
  expect(created.map(([, connection]) => (connection as { server: string }).server)).toEqual(made)
  expect(await device.list('/.unfinished')).toEqual([])
})

// The text file is filtered out before a datasource is looked for, so the answer is undefined.
test('an archive without datasets is no success', async () => {
  await device.write('/made/Readme.txt', 'Hello')
  await device.zip(['/made/Readme.txt'], '/empty.zip')
  expect(await importDataset('/empty.zip', 'Town', 'ann')).toBeUndefined()
})
