import { expect, test, vi } from 'vitest'
import { DatasetType } from '@/engine/codes/DatasetType'
import { fieldPath, openTestMap } from '@/engine/edit/testMap'
import type { contentServer } from '@/engine/online/contentServer'
import type { FileService } from '@/platform/files/files'
import { HeldObjects } from './HeldObjects'
import { createServiceObjects } from './serviceObjects'

test('an object comes into a dataset that a server keeps, and one who listens hears of it', async () => {
  const well = { type: 'Point' as const, coordinates: [1, 2] }
  const { session } = await openTestMap([{ name: 'Wells', type: DatasetType.POINT, objects: [well] }])
  const { data, events } = session
  const kept = new Map<string, string>()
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
    idOf: async (name: string) => [...kept].findLast(([, each]) => each === name)?.[0],
    download: (id: string, path: string) => copy(id, path),
    upload: async (path: string, name: string) => {
      const id = `/server/${kept.size}.pqb`
      await copy(path, id)
      kept.set(id, name)
      return id
    },
    removeData: async (id: string) => kept.delete(id),
  }
  const held = new HeldObjects(session)
  const files = { remove: async () => {} } as unknown as FileService
  const objects = createServiceObjects(
    held,
    {} as never,
    files,
    () => server as unknown as ReturnType<typeof contentServer>,
  )
  const heard = vi.fn()
  events.on('com.orvane.services.ServiceBase.requestSuccess', heard)

  const { _dataUploadServiceId_: id } = await objects.JSDataUploadService.createObj('/online')
  const wells = held.dataset({ path: fieldPath, dataset: 'Wells' })
  await objects.JSDataUploadService.commitDataset(id, '/online/datas/Wells', wells)
  const more = held.features.hold({ geometry: { type: 'Point', coordinates: [3, 4] }, crs: null, values: {} })
  await objects.JSDataUploadService.addFeature(id, 'Wells', more)
  expect([heard.mock.calls.length, [...kept.values()]]).toEqual([2, ['Wells.pqb']])

  await objects.JSDataDownloadService.downloadDataset(id, 'Wells', held.datasource(fieldPath))
  expect(await data.dataset({ path: fieldPath, dataset: 'Wells_1' })).toMatchObject({ count: 2 })
})

test('a new receiver receives, unless another device of the account does', async () => {
  const { session } = await openTestMap([])
  const startReceiveMessage = vi.fn().mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  const services = { OMessageService: { startReceiveMessage } } as never
  const { JSAMQPManager } = createServiceObjects(new HeldObjects(session), services, {} as never)
  const { _AMQPManagerId: id } = await JSAMQPManager.createObj()
  expect(await JSAMQPManager.newReceiver(id, 'anna')).toHaveProperty('AMQPReceiverId')
  await expect(JSAMQPManager.newReceiver(id, 'anna')).rejects.toThrow('Another device')
})
