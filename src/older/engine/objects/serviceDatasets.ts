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
/** Looks for a file that another device is about to replace, and ms between them. */
const [looks, pause] = [5, 200]

/**
 * Datasets at services: a server of the team's kind keeps each one in a file under the dataset's name. Whoever changes
 * it fetches the file, changes it and sends it again. Files that were brought otherwise may hold several, of which the
 * others stay as they are. Where several files have a name, the newest is meant.
 */
export function createServiceDatasets(data: Remote<DataService>) {
  const turns = new Map<string, ReturnType<typeof createQueue>>()
  /** Between fetching a dataset and sending it again, nobody else may touch it. */
  const inTurn = <T>(dataset: string, task: () => Promise<T>): Promise<T> => {
    const turn = turns.get(dataset.toLowerCase()) ?? createQueue()
    turns.set(dataset.toLowerCase(), turn)
    return turn(task)
  }
  /** The files of a dataset, the newest first. Capitals tell no datasets apart, but files of a service. */
  const itemsOf = async (server: Server, dataset: string): Promise<Items> => {
    const found = await server.named(dataset + ending)
    if (found[0]) return found
    const other = sameName(await filesOf(server), dataset + ending)
    return other === undefined ? [] : server.named(other)
  }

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
  const namesIn = async (path: string) => (await data.datasource(path)).datasets.map(({ name }) => name)
  const noneOf = (dataset: string) =>
    new DataError('NotFound', `The file "${dataset}" of the service holds no dataset of this name`)
  /** Opens the dataset that bears the name of its file, or the only one there. */
  const openedAs = <T>(dataset: string, path: string, use: (ref: DatasetRef) => Promise<T>): Promise<T> =>
    opened(path, async () => {
      const names = await namesIn(path)
      const name = sameName(names, dataset) ?? (names.length === 1 ? names[0] : undefined)
      if (name === undefined) throw noneOf(dataset)
      return use({ path, dataset: name })
    })
  /** It goes by the name that the service has for it, where a dataset can bear that. */
  const bringAs = async ({ path, dataset }: DatasetRef, into: string, name: string): Promise<string[]> =>
    data.copyDatasets(path, [dataset], into, name).catch((error: Error) => {
      if (error.name !== 'BadName') throw error
      return data.copyDatasets(path, [dataset], into)
    })

  /** Lays the newest file of a name at a path, where there is one, and answers all of them. */
  const fetch = async (server: Server, dataset: string, path: string, left = looks): Promise<Items> => {
    const items = await itemsOf(server, dataset)
    if (!items[0]) return items
    try {
      await server.download(items[0].id, path)
      return items
    } catch (error) {
      if ((error as { code?: unknown }).code !== 'not-found' || left === 0) throw error
      await new Promise((resolve) => setTimeout(resolve, pause))
      return fetch(server, dataset, path, left - 1)
    }
  }
  const fetchPresent = async (server: Server, dataset: string, path: string): Promise<Items> => {
    const items = await fetch(server, dataset, path)
    if (!items[0]) throw new DataError('NotFound', `The service keeps no dataset "${dataset}"`)
    return items
  }

  /** Sends a file in the place of the newest. False, and nothing has changed: another device has been quicker. */
  const replace = async (server: Server, dataset: string, before: Items, path: string): Promise<boolean> => {
    const [former] = before
    const id = await server.upload(path, former?.fileName ?? dataset + ending, 'PQB')
    // Where the network falls now, nobody knows whether this would hide what another device has sent.
    const now = await itemsOf(server, dataset).catch(async (error) => {
      await server.takeBack(id)
      throw error
    })
    const place = now.findIndex((each) => String(each.id) === id)
    const isKnown = (item: OnlineDataItem) => before.some((each) => each.id === item.id)
    if (place >= 0 && !now.slice(place + 1).every(isKnown)) {
      await server.takeBack(id)
      return false
    }
    if (!former) return true
    // From here on it is done, whatever becomes of the network.
    await openAlike(server, former, id).catch((error) =>
      console.warn(`Others may no longer see "${dataset}": ${error}`),
    )
    await server.takeBack(former.id)
    return true
  }
  /** `change` answers false where another device has been quicker, and begins anew with what that has sent. */
  const untilDone = (dataset: string, change: (path: string) => Promise<boolean>): Promise<void> =>
    inTurn(dataset, async () => {
      for (let isDone = false; !isDone; ) isDone = await onTheWay(change)
    })
  /** `make` lays at a path what the service is to keep, and answers what that had before. */
  const put = (server: Server, dataset: string, make: (path: string) => Promise<Items>): Promise<void> =>
    untilDone(dataset, async (path) => replace(server, dataset, await make(path), path))
  const lend = <T>(server: Server, dataset: string, use: (path: string) => Promise<T>): Promise<T> =>
    onTheWay(async (path) => {
      await inTurn(dataset, () => fetchPresent(server, dataset, path))
      return use(path)
    })
  const lendDataset = <T>(server: Server, dataset: string, use: (ref: DatasetRef) => Promise<T>) =>
    lend(server, dataset, (path) => openedAs(dataset, path, use))

  /** Nobody's data give way to a dataset that is new. */
  const create = (server: Server, dataset: string, fill: (path: string) => Promise<unknown>) =>
    put(server, dataset, async (path) => {
      const before = await itemsOf(server, dataset)
      if (before[0]) throw new DataError('Exists', `The service keeps a dataset "${dataset}" already`)
      await data.createDatasource(path)
      await opened(path, () => fill(path))
      return before
    })

  return {
    /** Lends a copy. */
    lend: lendDataset,
    /** Copies a dataset into an open datasource, and answers its name there. */
    bring: (server: Server, dataset: string, into: string): Promise<string[]> =>
      lendDataset(server, dataset, (ref) => bringAs(ref, into, dataset)),
    /** The same with all that its file holds. */
    bringFile: (server: Server, dataset: string, into: string): Promise<string[]> =>
      lend(server, dataset, (path) =>
        opened(path, async () => {
          const names = await namesIn(path)
          const [only] = names
          if (only === undefined || names.length > 1) return data.copyDatasets(path, names, into)
          return bringAs({ path, dataset: only }, into, dataset)
        }),
      ),
    create,
    clone: (server: Server, source: string, dataset: string) =>
      lendDataset(server, source, (ref) =>
        create(server, dataset, (path) => data.copyDatasets(ref.path, [ref.dataset], path, dataset)),
      ),
    change: (server: Server, dataset: string, edit: (ref: DatasetRef) => Promise<unknown>) =>
      put(server, dataset, async (path) => {
        const before = await fetchPresent(server, dataset, path)
        await openedAs(dataset, path, edit)
        return before
      }),
    /** The service keeps a dataset of this device from now on, whatever it had under the name. */
    commit: (server: Server, dataset: string, own: () => Promise<DatasetRef>) =>
      put(server, dataset, async (path) => {
        const from = await own()
        const before = await fetch(server, dataset, path)
        if (!before[0]) await data.createDatasource(path)
        await opened(path, async () => {
          const former = sameName(await namesIn(path), dataset)
          if (former !== undefined) await data.deleteDataset(path, former)
          await data.copyDatasets(from.path, [from.dataset], path, dataset)
        })
        return before
      }),
    remove: (server: Server, dataset: string) =>
      untilDone(dataset, async (path) => {
        const before = await fetchPresent(server, dataset, path)
        const areOthersLeft = await opened(path, async () => {
          const name = sameName(await namesIn(path), dataset)
          if (name === undefined) throw noneOf(dataset)
          await data.deleteDataset(path, name)
          return (await namesIn(path)).length > 0
        })
        if (areOthersLeft) return replace(server, dataset, before, path)
        // The newest goes last: until then the dataset is as it was.
        let isGone = false
        for (const { id } of before.toReversed()) isGone = await server.removeData(id)
        if (!isGone) throw new Error(`The service doesn't delete "${dataset}"`)
        return true
      }),
    names: async (server: Server): Promise<string[]> => [
      ...new Set((await filesOf(server)).map((fileName) => fileName.slice(0, -ending.length))),
    ],
  }
}

async function filesOf(server: Server): Promise<string[]> {
  const names: string[] = []
  for (let page = 1, pages = 1; page <= pages; page++) {
    const { total, content }: OnlinePage<OnlineDataItem> = JSON.parse(await server.datas(page, pageSize))
    pages = Math.ceil(total / pageSize)
    names.push(...content.map(({ fileName }) => fileName))
  }
  return names.filter((fileName) => fileName.toLowerCase().endsWith(ending))
}

const sameName = (names: string[], wanted: string) =>
  names.find((name) => name.toLowerCase() === wanted.toLowerCase())

/** What others may see of a file, they may see of the one in its place. */
async function openAlike(server: Server, former: OnlineDataItem, id: string): Promise<void> {
  const { authorizeSetting = [], serviceStatus } = former
  if (authorizeSetting.some(({ dataPermissionType }) => dataPermissionType === 'DOWNLOAD'))
    await server.shareData(id, true)
  if (serviceStatus !== 'PUBLISHED') return
  const service = await server.service(former.id)
  await server.publish(id)
  if (service?.authorizeSetting.some(({ permissionType }) => permissionType === 'READ'))
    await server.shareService(id, true)
}
