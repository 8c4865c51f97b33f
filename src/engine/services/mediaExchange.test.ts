/*
 * Checks how photos and films travel with the data that name them, when marks are taken in from a
 * package and when data are packed. Datasets live in one memory store and files in another, so
 * each test sets up both: objects that name files, then the files themselves. After an import, the
 * names stored in the copied objects are followed to the account's media folder, and the contents
 * read there tell whose photo it is.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore as fileStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { wgs84 } from '../geometry/crs'
import { addMediaFields, fileNames, storedNames } from '../media/mediaFields'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createODatasource } from './ODatasource'

const account = '/Quorvi/User/Customer/Data'
const own = `${account}/Label/Label_Customer#.pqb`
const sent = '/Quorvi/Import/Kerbs/Kerbs.pqb'

let session: Session
let service: ReturnType<typeof createODatasource>

// A new device and session for each test, since the imports leave datasets and files behind.
beforeEach(() => {
  const device = new DeviceFiles(fileStore())
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  session = createSession(new DataFiles(memoryStore()))
  service = createODatasource(session)
})

/** A datasource with one object that names these files. */
async function make(
  server: string,
  { description = 'Label', type = DatasetType.CAD as DatasetKind, dataset = 'Kerbs', names = ['kerb.jpg'] },
) {
  // The defaults, "Label" and CAD, are the two things by which importMarks knows marks; a test
  // overrides them to be turned down.
  await service.createDatasourceFile({ server, description })
  const ref = { path: server, dataset }
  await session.data.openDatasource(server)
  await session.data.createDataset(server, { name: ref.dataset, type, crs: wgs84 })
  await addMediaFields(session, ref)
  const values = { MediaFilePaths: storedNames(names) }
  await session.data.append(ref, [{ geometry: { type: 'Point', coordinates: [8, 50] }, values }])
  await session.data.closeDatasource(server)
}

/** What the photos that a dataset names show. */
async function shown(server: string, dataset: string): Promise<string[]> {
  await session.data.openDatasource(server)
  // The single object that make appends is read by the id 1.
  const [object] = await session.data.features({ path: server, dataset }, [1])
  await session.data.closeDatasource(server)
  const names = fileNames(object!.values.MediaFilePaths)
  return Promise.all(names.map((name) => files.readText(`${account}/Media/${name}`)))
}

// Both sides have a dataset "Kerbs" and a photo "kerb.jpg" with different contents, so neither may
// replace the other.
test('marks come in beside those that are there, each with its own photos', async () => {
  await make(own, {})
  await files.write(`${account}/Media/kerb.jpg`, 'own kerb')
  await make(sent, { names: ['kerb.jpg', 'walk.webm'] })
  await files.write('/Quorvi/Import/Kerbs/~[map]/media/kerb.jpg', 'sent kerb')
  await files.write('/Quorvi/Import/Kerbs/~[map]/media/walk.webm', 'sent film')

  expect(await service.importMarks(sent, own)).toBe(true)
  expect(await shown(own, 'Kerbs')).toEqual(['own kerb'])
  expect(await shown(own, 'Kerbs_1')).toEqual(['sent kerb', 'sent film'])
})

test('what one marks next doesn’t go to the marks of somebody else', async () => {
  // The target doesn't exist yet and is made by the import. The dataset takes its new name from
  // the file Kerbs.pqb, which keeps "Default_Tagging" free for one's own marks.
  await make(sent, { dataset: 'Default_Tagging' })
  expect(await service.importMarks(sent, own)).toBe(true)
  expect(await service.getDatasetsByExternalDatasource({ server: own })).toMatchObject([
    { datasetName: 'Kerbs' },
  ])
})

test('data that aren’t marks are left to others, and packed with the photos that are still there', async () => {
  // gone.jpg is named by the object but never written, so packing has to report it and still copy
  // kerb.jpg.
  await make(sent, { description: '', type: DatasetType.POINT, names: ['kerb.jpg', 'gone.jpg'] })
  await files.write(`${account}/Media/kerb.jpg`, 'own kerb')
  expect(await service.importMarks(sent, own)).toBe(false)
  expect(await service.packMedia({ server: sent }, '/out')).toEqual(['gone.jpg'])
  expect(await files.readText('/out/~[map]/media/kerb.jpg')).toBe('own kerb')
})
