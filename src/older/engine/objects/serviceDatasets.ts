import { DataError } from '@/engine/data/DataError'
import type { DataService, DatasetRef } from '@/engine/data/types'
import type { contentServer, OnlineDataItem, OnlinePage } from '@/engine/online/contentServer'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { createQueue } from '@/platform/queue'
import type { Remote } from '@/platform/worker/channel'

export type Server = ReturnType<typeof contentServer>
type Items = readonly OnlineDataItem[]

const ending = '.pqb'
/** The most that a team's service tells at a time. */
const pageSize = 100

/**
 * Datasets at services: a server of the team's kind keeps each one as a file of its own, under the dataset's name. Whoever
 * changes something in it fetches the file, changes it and sends it again. Where there are several of a name, the newest is
 * the dataset: the others are left from a change whose network fell, and go with the next one.
 */
export function createServiceDatasets(data: Remote<DataService>) {
  const turns = new Map<string, ReturnType<typeof createQueue>>()
  /** Between fetching a dataset and sending it again, nobody else may touch it. */
  const inTurn = <T>(dataset: string, task: () => Promise<T>): Promise<T> => {
    const turn = turns.get(dataset) ?? createQueue()
    turns.set(dataset, turn)
    return turn(task)
  }
  const itemsOf = (server: Server, dataset: string) => server.named(dataset + ending)

  /** Lends a place for a datasource that is on its way. */
  const onTheWay = async <T>(use: (path: string) => Promise<T>): Promise<T> => {
    const path = `${unfinishedFolder}/${crypto.randomUUID()}${ending}`
    try {
      return await use(path)
    } finally {
      await data.deleteDatasource(path)
    }
  }
  const opened = async <T>(path: string, use: () => Promise<T>): Promise<T> => {
    await data.openDatasource(path)
    try {
      return await use()
    } finally {
      await data.closeDatasource(path)
    }
  }
  /** Opens the dataset in a file of the service, under the name that it has there. */
  const openedAs = <T>(dataset: string, path: string, use: (ref: DatasetRef) => Promise<T>): Promise<T> =>
    opened(path, async () => {
      const { datasets } = await data.datasource(path)
      const isMeant = ({ name }: { name: string }) => name.toLowerCase() === dataset.toLowerCase()
      const name = (datasets.find(isMeant) ?? datasets[0])?.name
      if (name === undefined) throw new DataError('Empty', `"${dataset}" holds nothing`)
      const ref = { path, dataset: name }
      // Pictures keep the name that they have.
      const isNamed = name === dataset || (await succeeds(data.renameDataset(ref, dataset)))
      return use(isNamed ? { path, dataset } : ref)
    })
  const bring = async (server: Server, dataset: string, [newest]: Items, path: string): Promise<void> => {
    if (!newest) throw new DataError('NotFound', `The service keeps no dataset "${dataset}"`)
    await server.download(newest.id, path)
  }

  /** Sends a file in the place of those before. False, and nothing has changed: another device has been quicker. */
  const replace = async (server: Server, dataset: string, before: Items, path: string): Promise<boolean> => {
    const id = await server.upload(path, dataset + ending, 'PQB')
    // From here on it is done, whatever becomes of the network.
    const now = await itemsOf(server, dataset).catch((): Items => [])
    const place = now.findIndex((each) => String(each.id) === id)
    const isKnown = (item: OnlineDataItem) => before.some((each) => each.id === item.id)
    if (place >= 0 && !now.slice(place + 1).every(isKnown)) {
      await server.takeBack(id)
      return false
    }
    if (before.some(isShared)) await succeeds(server.shareData(id, true))
    for (const each of before) await succeeds(server.removeData(each.id))
    return true
  }
  /** `make` lays at a path what the service is to keep. It begins anew with what another device has sent meanwhile. */
  const put = (
    server: Server,
    dataset: string,
    make: (path: string, before: Items) => Promise<unknown>,
  ): Promise<void> =>
    inTurn(dataset, async () => {
      for (let isDone = false; !isDone; )
        isDone = await onTheWay(async (path) => {
          const before = await itemsOf(server, dataset)
          await make(path, before)
          return replace(server, dataset, before, path)
        })
    })
  /** `fill` puts the dataset into the datasource at a path. */
  const commit = (server: Server, dataset: string, fill: (path: string) => Promise<unknown>, isNew = false) =>
    put(server, dataset, async (path, before) => {
      if (isNew && before.length > 0)
        throw new DataError('Exists', `The service keeps a dataset "${dataset}" already`)
      await data.createDatasource(path)
      await opened(path, () => fill(path))
    })

  return {
    /** Lends a copy. */
    lend: <T>(server: Server, dataset: string, use: (ref: DatasetRef) => Promise<T>): Promise<T> =>
      onTheWay(async (path) => {
        await inTurn(dataset, async () => bring(server, dataset, await itemsOf(server, dataset), path))
        return openedAs(dataset, path, use)
      }),
    change: (server: Server, dataset: string, edit: (ref: DatasetRef) => Promise<unknown>) =>
      put(server, dataset, async (path, before) => {
        await bring(server, dataset, before, path)
        await openedAs(dataset, path, edit)
      }),
    /** The service keeps this from now on, whatever it had under the name. */
    commit: (server: Server, dataset: string, fill: (path: string) => Promise<unknown>) =>
      commit(server, dataset, fill),
    /** Nobody's data give way to a dataset that is new. */
    create: (server: Server, dataset: string, fill: (path: string) => Promise<unknown>) =>
      commit(server, dataset, fill, true),
    remove: (server: Server, dataset: string): Promise<void> =>
      inTurn(dataset, async () => {
        const kept = await itemsOf(server, dataset)
        if (kept.length === 0) throw new DataError('NotFound', `The service keeps no dataset "${dataset}"`)
        // The newest goes last: until then the dataset is as it was.
        let isGone = false
        for (const { id } of kept.reverse()) isGone = await server.removeData(id)
        if (!isGone) throw new Error(`The service doesn't delete "${dataset}"`)
      }),
    async names(server: Server): Promise<string[]> {
      const names = new Set<string>()
      for (let page = 1, pages = 1; page <= pages; page++) {
        const { total, content }: OnlinePage<OnlineDataItem> = JSON.parse(await server.datas(page, pageSize))
        pages = Math.ceil(total / pageSize)
        for (const { fileName } of content)
          if (fileName.toLowerCase().endsWith(ending)) names.add(fileName.slice(0, -ending.length))
      }
      return [...names]
    },
  }
}

const isShared = ({ authorizeSetting = [] }: OnlineDataItem): boolean =>
  authorizeSetting.some(({ dataPermissionType }) => dataPermissionType === 'DOWNLOAD')

/** For what comes along with a change, which is done without it, too. */
const succeeds = (step: Promise<unknown>): Promise<boolean> =>
  step.then(
    () => true,
    () => false,
  )
