/*
 * Plays services through against a server in memory, whose files are datasources in the data
 * service of the test session. `openService` commits one dataset to it, opens that to others and
 * hands out what the tests need to change and inspect it. Devices share the server and the held
 * objects but not their turns, so a race or a broken network is staged by replacing one server
 * method for a single call. Most checks then look at what the server keeps or at what a download
 * brings back. The last test needs no server, only a messaging service that answers as told.
 */
import { expect, test, vi } from 'vitest'
import { DatasetType } from '@/engine/codes/DatasetType'
import { fieldPath, openTestMap } from '@/engine/edit/testMap'
import type { contentServer } from '@/engine/online/contentServer'
import { HeldObjects } from './HeldObjects'
import { createServiceObjects } from './serviceObjects'

/**
 * The x tells the objects apart in the expectations; y is the same for all.
 */
const well = (x: number) => ({ type: 'Point' as const, coordinates: [x, 2] })

/** A service that keeps "Springs", which were "Wells" on the device, and the classes by which callers change it. */
async function openService() {
  const { session, objects } = await openTestMap([
    { name: 'Wells', type: DatasetType.POINT, objects: [well(1)] },
  ])
  const { data } = session
  /** The newest last. */
  const kept = new Map<string, { fileName: string; authorizeSetting: object[]; serviceStatus?: string }>()
  // Only ever grows, so a file that was taken back never lends its path to a later one.
  let count = 0
  // Both datasources have to be open while datasets are copied, and are closed again so that the
  // next copy can start from the same state.
  const copy = async (from: string, to: string) => {
    await data.createDatasource(to)
    const [source] = [await data.openDatasource(from), await data.openDatasource(to)]
    await data.copyDatasets(
      from,
      source.datasets.map(({ name }) => name),
      to,
    )
    await Promise.all([from, to].map((path) => data.closeDatasource(path)))
  }
  const server = {
    // All files come on one page, whatever page is asked for, which fits as long as the total
    // stays within a page.
    datas: async () => JSON.stringify({ total: kept.size, content: [...kept.values()] }),
    // A map keeps the order in which files arrived, so reversing puts the newest first, as the
    // callers expect. Capitals count here: "town.pqb" doesn't find "Town.pqb", which leads the
    // caller to search the whole list.
    named: async (name: string) =>
      [...kept].flatMap(([id, item]) => (item.fileName === name ? [{ id, ...item }] : [])).reverse(),
    download: (id: string, path: string) => copy(id, path),
    // Each upload is a file of its own beside others of the same name, and is open to nobody.
    // Rights on the final file therefore show that they were carried over from the former one.
    upload: async (path: string, fileName: string) => {
      const id = `/server/${++count}.pqb`
      await copy(path, id)
      kept.set(id, { fileName, authorizeSetting: [] })
      return id
    },
    takeBack: async (id: string) => void kept.delete(id),
    // Tells whether the file was there, which a removal takes as its success.
    removeData: async (id: string) => kept.delete(id),
    shareData: async (id: string) => {
      kept.get(id)!.authorizeSetting = [{ dataPermissionType: 'DOWNLOAD' }]
      return true
    },
    // Says of any file that others may read its service, so replacing a published file has to end
    // in `shareService`.
    service: async () => ({ authorizeSetting: [{ permissionType: 'READ' }] }),
    publish: async (id: string) => {
      kept.get(id)!.serviceStatus = 'PUBLISHED'
      return true
    },
    shareService: vi.fn(async () => true),
  }
  const held = new HeldObjects(session)
  /** Each has turns of its own. */
  async function device() {
    // Two devices don't wait for each other: only the look at the server after an upload keeps one
    // from undoing the work of the other.
    const { JSDataUploadService: up, JSDataDownloadService: down } = createServiceObjects(
      held,
      {} as never,
      async (id) => held.datasets.of(id),
      () => server as unknown as ReturnType<typeof contentServer>,
    )
    const { _dataUploadServiceId_: id } = await up.createObj('/online')
    const add = (x: number, dataset = 'Springs') =>
      up.addFeature(id, dataset, held.features.hold({ geometry: well(x), crs: null, values: {} }))
    return { up, down, id, add }
  }
  const own = await device()
  const { up, down, id } = own
  const wells = held.dataset({ path: fieldPath, dataset: 'Wells' })
  // The last part of the address is the name of the dataset at the service.
  await up.commitDataset(id, '/online/datas/Springs', wells)
  const [first] = kept.keys()
  // Opened by hand, since the first file of a name has no former one whose rights it could take
  // over.
  await server.shareData(first!)
  await server.publish(first!)
  /** Where the objects lie that the service has. */
  const places = async () => {
    await down.downloadDataset(id, 'Springs', held.datasource(fieldPath))
    const found = await objects('Springs')
    // Takes the copy away again, so that the device is left as it was.
    await data.deleteDataset(fieldPath, 'Springs')
    // Sorted as text, which is right only while the places have one digit.
    return found.map(({ geometry }) => Number(geometry!.coordinates[0])).sort()
  }
  return { ...own, session, objects, server, kept, wells, device, places }
}
type Service = Awaited<ReturnType<typeof openService>>

// Each row starts from one object at 1. Calls that begin together on one device must run one after
// the other: otherwise both would fetch the same file, and the later upload would lose what the
// earlier one added.
test.each<[what: string, change: (service: Service) => Promise<unknown>, places: number[]]>([
  ['two additions', ({ add }) => Promise.all([add(3), add(4)]), [1, 3, 4]],
  [
    'an addition and a deletion',
    ({ add, up, id }) => Promise.all([add(3), up.deleteFeature(id, 'Springs', 1)]),
    [3],
  ],
  [
    'an addition and all of a dataset',
    ({ add, up, id, wells }) => Promise.all([up.commitDataset(id, 'Springs', wells), add(3)]),
    [1, 3],
  ],
  [
    'an addition while another device adds something',
    async ({ add, server, device }) => {
      // Taken before the spy is set, so that the replacement can still send the file.
      const { upload } = server
      const other = await device()
      // The other device finishes first and leaves a file with 1 and 4. The file with 1 and 3 then
      // arrives above one that this device has never seen, so it is taken back, and 3 is added
      // anew to what the other one sent.
      vi.spyOn(server, 'upload').mockImplementationOnce(async (...file) => {
        await other.add(4)
        return upload(...file)
      })
      await add(3)
    },
    [1, 3, 4],
  ],
  [
    'an addition whose network falls before the former file is gone',
    async ({ add, server }) => {
      // The former file stays for once. The second addition must build on the newest file, with 1
      // and 3, and not mistake the older one for the work of another device.
      vi.spyOn(server, 'takeBack').mockResolvedValueOnce(undefined)
      await add(3)
      await add(4)
      // The second addition removed only the newest file before it, so the oldest is still there,
      // behind the current one. It goes by hand, as the check below wants a single file.
      const [, left] = await server.named('Springs.pqb')
      await server.removeData(left!.id)
    },
    [1, 3, 4],
  ],
  [
    'an addition that fails once it has arrived, and is tried again',
    async ({ add, server }) => {
      const { upload } = server
      vi.spyOn(server, 'upload').mockImplementationOnce(async (...file) => {
        // Set only during the upload, because fetching the dataset asks for the same list earlier.
        // The failure so hits the look afterwards, and the file that has arrived must be taken
        // back, or trying again would give 1, 3 and 3.
        vi.spyOn(server, 'named').mockRejectedValueOnce(new Error('No network'))
        return upload(...file)
      })
      await expect(add(3)).rejects.toThrow('No network')
      await add(3)
    },
    [1, 3],
  ],
  [
    'an addition to a file that another device is just replacing',
    async ({ add, server }) => {
      // This code is what makes fetching wait a little and look again; another error would be
      // passed on at once.
      const gone = Object.assign(new Error('It is gone'), { code: 'not-found' })
      vi.spyOn(server, 'download').mockRejectedValueOnce(gone)
      await add(3)
    },
    [1, 3],
  ],
])(
  '%s: a service has all of it, in one file that others may still fetch and look at',
  async (_, change, places) => {
    const service = await openService()
    await change(service)
    expect(await service.places()).toEqual(places)
    const authorizeSetting = [{ dataPermissionType: 'DOWNLOAD' }]
    const [[id, item] = [], ...others] = service.kept
    expect(item).toEqual({ fileName: 'Springs.pqb', authorizeSetting, serviceStatus: 'PUBLISHED' })
    // The call must name the file that is left, not one that was replaced on the way.
    expect(service.server.shareService).toHaveBeenLastCalledWith(id, true)
    expect(others).toEqual([])
  },
)

test('a file that holds several datasets keeps the others, whatever becomes of the one', async () => {
  const { session, server, up, down, id, wells, add } = await openService()
  const { data } = session
  const town = '/Town.pqb'
  await data.createDatasource(town)
  await data.openDatasource(town)
  for (const name of ['Roads', 'Parks']) await data.copyDatasets(fieldPath, ['Wells'], town, name)
  await data.closeDatasource(town)
  // Sent directly, so the file bears a name that none of its datasets has.
  await server.upload(town, 'Town.pqb')
  const held = async () => {
    const [newest] = await server.named('Town.pqb')
    return (await data.openDatasource(newest!.id)).datasets.map(({ name, count }) => `${name} ${count}`)
  }
  // With two datasets and neither called "Town", it can't be told which one is meant. A single one
  // would have been taken whatever its name.
  await expect(add(3, 'Town')).rejects.toThrow('no dataset of this name')
  // The addresses differ only in a capital: the second commit replaces the dataset of the first
  // and leaves its own spelling, "town", in the same file.
  for (const address of ['/datas/Town', '/datas/town']) await up.commitDataset(id, address, wells)
  await add(3, 'Town')
  // One object from the commit and one from the addition; the others are untouched.
  expect(await held()).toEqual(['Roads 1', 'Parks 1', 'town 2'])
  await down.downloadAll(id, 'Field')
  const { datasets } = await data.datasource(fieldPath)
  expect(datasets.map(({ name }) => name)).toEqual(['Wells', 'Springs', 'Roads', 'Parks', 'town'])
  await up.deleteDataset(id, 'Town')
  expect(await held()).toEqual(['Roads 1', 'Parks 1'])
  // The file is still there for the sake of the others, so it is the dataset that is missing, not
  // the file.
  await expect(up.deleteDataset(id, 'Town')).rejects.toThrow('no dataset of this name')
  // "Springs" was alone in its file, so the whole file goes.
  await up.deleteDataset(id, 'Springs')
  expect(await server.named('Springs.pqb')).toEqual([])
})

test('who listens to a service hears of what it did, and a dataset is brought up to date', async () => {
  const { session, objects, down, id, wells, add } = await openService()
  const heard = vi.fn()
  // Listening starts after the first commit, which is therefore not counted below.
  session.events.on('com.orvane.services.ServiceBase.requestSuccess', heard)
  await add(3)
  const field = { path: fieldPath, dataset: 'Wells' }
  // Somebody has worked on it here meanwhile.
  await session.data.append(field, [{ geometry: well(5), values: {} }])
  // The second round must bring nothing twice: 1 was there already, 5 was added on this device and
  // stays, and 3 comes from the service once.
  for (let again = 0; again < 2; again++) await down.updateDataset(id, 'Springs', wells)
  expect((await objects('Wells')).map(({ geometry }) => geometry!.coordinates[0])).toEqual([1, 5, 3])
  // One for the addition and one for each of the two updates.
  expect(heard).toHaveBeenCalledTimes(3)
})

test('a new receiver receives, unless another device of the account does', async () => {
  const { session } = await openTestMap([])
  // The first request to receive is granted and the second refused, as if another device had taken
  // over in between.
  const startReceiveMessage = vi.fn().mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  const services = { OMessageService: { startReceiveMessage } } as never
  const { JSAMQPManager } = createServiceObjects(new HeldObjects(session), services, vi.fn())
  const { _AMQPManagerId: id } = await JSAMQPManager.createObj()
  expect(await JSAMQPManager.newReceiver(id, 'anna')).toHaveProperty('AMQPReceiverId')
  await expect(JSAMQPManager.newReceiver(id, 'anna')).rejects.toThrow('Another device')
})
