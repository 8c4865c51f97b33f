/*
 * Builds tables of asynchronous operations that reach a data service, or the team's message queue,
 * through ids handed out earlier. Each createObj for a service stores its address in one shared
 * table and answers an id for the later calls. Those that use the server pass through work, which
 * turns the id into a server, runs the task and tells the outcome by events as well as by its
 * promise. Edits go on through change to the datasets helper, while downloads go through bring,
 * which tells the session what has changed. The queue's operations bypass work and call the
 * message service directly.
 */
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { ServiceEvent } from '@/engine/codes/ServiceEvent'
import { DataError } from '@/engine/data/DataError'
import type { DatasetRef, Feature } from '@/engine/data/types'
import { wgs84 } from '@/engine/geometry/crs'
import { contentServer } from '@/engine/online/contentServer'
import { lastName } from '@/platform/files/path'
import { HttpError } from '@/platform/http'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import { RecordWalk } from './RecordWalk'
import type { Readable } from './readableDatasets'
import type { Services } from './Services'
import { createServiceDatasets, type Server } from './serviceDatasets'
import { takeLacking } from './takeLacking'

interface Service {
  url: string
  name?: string
}

/** Addresses often write what isn't Latin in signs of their own. */
function nameAt(address: string): string {
  // The last part is taken before decoding, so a%2Fb stays one name and becomes a/b.
  const name = lastName(address)
  try {
    return decodeURIComponent(name)
  } catch {
    // decodeURIComponent throws on a broken escape: the sign in "100%" has no digits after it, so
    // that name is used as it was written.
    return name
  }
}

/** Data services, and the message queue of the team. */
export function createServiceObjects(
  held: HeldObjects,
  services: Services,
  readable: Readable,
  serverAt = contentServer,
) {
  const { session } = held
  const { data, events } = session
  // One table serves the download, upload and query classes alike, so JSServiceBase can read or
  // change the address behind an id from each of them.
  const all = new Handles<Service>('service')
  const queue = new Handles<'manager' | 'sender' | 'receiver'>('message queue')
  const datasets = createServiceDatasets(data)

  /** Its outcome goes to those who listen to the service. */
  const work = async <T>(serviceId: string, task: (server: Server) => Promise<T>) => {
    // The look-up of the id lies within the try too, so its failure is told like that of a
    // request. The address is read anew for each task, which lets setUrl take effect from the next
    // call on.
    try {
      const answer = await task(serverAt(all.of(serviceId).url))
      // A success is told under three names, in this order and with the same answer, before the
      // caller's promise resolves.
      const { RECEIVERESPONSE, REQUESTSUCCESS, DATASERVICEFINISHED } = ServiceEvent
      for (const name of [RECEIVERESPONSE, REQUESTSUCCESS, DATASERVICEFINISHED])
        events.emit(name, { serviceId, answer })
    } catch (error) {
      // Listeners get just the message. The error itself goes on to the caller, who has to handle
      // it even if a listener has already shown it.
      events.emit(ServiceEvent.REQUESTFAILED, { serviceId, message: (error as Error).message })
      throw error
    }
  }

  // The names come as a promise, so the transfer has already begun when this is called. If it
  // fails, no change is told for it.
  const bring = async (path: string, names: Promise<string[]>) => {
    for (const name of await names) session.dataChanged(path, name)
  }
  const pathOf = async (alias: string): Promise<string> => {
    // Opening comes before the question for the path, and the non-null assertion below relies on
    // that order.
    await session.openDatasource(alias)
    return session.path(alias)!
  }
  const change = (id: string, dataset: string, edit: (ref: DatasetRef) => Promise<unknown>) =>
    work(id, (server) => datasets.change(server, dataset, edit))
  /** As a dataset takes it. */
  const feature = async (id: string, ref: DatasetRef) => {
    // The geometry is brought into the coordinate system of the receiving dataset, which has to be
    // looked up first. The values go over as they are.
    const given = held.features.of(id)
    return { geometry: held.laidIn(given, (await data.dataset(ref)).crs), values: given.values }
  }
  const add = (id: string, dataset: string, added: string) =>
    change(id, dataset, async (ref) => data.append(ref, [await feature(added, ref)]))
  const remove = (id: string, dataset: string, object: number) =>
    change(id, dataset, async (ref) => {
      // The record of a change holds the object before and after, so it must be read first; a null
      // after means that it goes. An id without an object ends here, before anything is applied.
      const [before] = await data.features(ref, [object])
      if (!before) throw new DataError('NotFound', `${dataset} has no object ${object}`)
      await data.apply(ref.path, [{ dataset: ref.dataset, id: object, before, after: null }])
    })
  const modify = (id: string, dataset: string, object: number, changed: string) =>
    change(id, dataset, async (ref) => {
      const [before] = await data.features(ref, [object])
      if (!before) throw new DataError('NotFound', `${dataset} has no object ${object}`)
      // The order of the spreads decides: the given geometry and values replace the old ones, and
      // the id comes last so that it stays. Values are replaced as a whole, not merged: { a: 1, b:
      // 2 } changed by { b: 3 } becomes { b: 3 }.
      const after: Feature = { ...before, ...(await feature(changed, ref)), id: object }
      await data.apply(ref.path, [{ dataset: ref.dataset, id: object, before, after }])
    })
  const download = (id: string, dataset: string, alias: string) =>
    work(id, async (server) => {
      const path = await pathOf(alias)
      await bring(path, datasets.bring(server, dataset, path))
    })
  const downloadAll = (id: string, alias: string) =>
    work(id, async (server) => {
      const path = await pathOf(alias)
      const faults: unknown[] = []
      for (const name of await datasets.names(server))
        await bring(path, datasets.bringFile(server, name, path)).catch((error) => {
          // A failed request ends the whole run, whereas other errors are kept and the loop goes
          // on. If the second of three datasets can't be read, the first and third still arrive;
          // then the second's error is thrown, so the run is reported as failed.
          if (error instanceof HttpError) throw error
          faults.push(error)
        })
      // One that can't be read keeps nobody from the others.
      if (faults.length > 0) throw faults[0]
    })
  const deleteDataset = (id: string, dataset: string) =>
    work(id, (server) => datasets.remove(server, dataset))
  const query = (id: string, parameter: string, dataset: string) =>
    work(id, (server) =>
      datasets.lend(server, dataset, async (ref) => {
        // The filter comes from a settings record that JSServiceQueryParameter fills. It first
        // narrows the dataset to ids, and only the features with those ids are then read.
        const { filter } = held.settings.of(parameter) as { filter?: string }
        return data.features(ref, await new RecordWalk(data, ref, { filter }).ids())
      }),
    )

  return {
    JSServiceBase: {
      getUrl: async (id: string) => all.of(id).url,
      setUrl: async (id: string, url: string) => {
        all.of(id).url = url
      },
      setServerName: async (id: string, name: string) => {
        all.of(id).name = name
      },
    },
    /** Datasets are named as the service keeps them, datasources by their aliases. */
    JSDataDownloadService: {
      createObj: async (url: string) => ({ _dataDownloadServiceId_: all.hold({ url }), url }),
      download: (id: string, dataset: string, alias: string, _more?: unknown) => download(id, dataset, alias),
      // Names equal to the service's current address are dropped, so with the address u both (u,
      // roads, local) and (roads, local) lead to dataset roads and alias local. After setUrl the
      // comparison is with the new address.
      downloadByName: (id: string, ...names: string[]) => {
        // One platform names the service's address first.
        const [dataset = '', alias = ''] = names.filter((name) => name !== all.of(id).url)
        return download(id, dataset, alias)
      },
      downloadAll,
      // The first name that isn't the service's address is taken as the alias.
      downloadAllByName: (id: string, ...names: string[]) =>
        downloadAll(id, names.find((name) => name !== all.of(id).url) ?? ''),
      downloadDataset: (id: string, dataset: string, datasource: string) =>
        work(id, (server) => {
          // Here the datasource is given by the id of a held one, not by its alias, so nothing has
          // to be opened before its path is known.
          const { path } = held.datasources.of(datasource)
          return bring(path, datasets.bring(server, dataset, path))
        }),
      /** Takes over what the service has that this device lacks. */
      updateDataset: (id: string, dataset: string, into: string) =>
        work(id, (server) =>
          datasets.lend(server, dataset, async (ref) => {
            // The target is a held dataset of this device, and ref is the service's one, lent for
            // as long as this callback runs. The change is told only once takeLacking has
            // finished.
            const target = held.datasets.of(into)
            await takeLacking(data, target, ref)
            session.dataChanged(target.path, target.dataset)
          }),
        ),
    },
    JSDataUploadService: {
      createObj: async (url: string) => ({ _dataUploadServiceId_: all.hold({ url }) }),
      // The dataset is made at a path that the datasets helper supplies, in WGS 84 and with points
      // unless a type is given. The datasource argument has no influence.
      addDataset: (id: string, _datasource: string, name: string, type: DatasetKind = DatasetType.POINT) =>
        work(id, (server) =>
          datasets.create(server, name, (path) => data.createDataset(path, { name, type, crs: wgs84 })),
        ),
      // Only the source dataset and the new name count; the two datasource arguments merely keep
      // the places of the others.
      cloneDataset: (id: string, _datasource: string, name: string, _from: string, source: string) =>
        work(id, (server) => datasets.clone(server, source, name)),
      addFeature: add,
      addFeatureByName: (id: string, _url: string, _datasource: string, dataset: string, added: string) =>
        add(id, dataset, added),
      deleteFeature: remove,
      deleteFeatureByName: (id: string, _url: string, _datasource: string, dataset: string, object: number) =>
        remove(id, dataset, object),
      modifyFeature: modify,
      modifyFeatureByName: (
        ...[id, , , dataset, object, changed]: [string, string, string, string, number, string]
      ) => modify(id, dataset, object, changed),
      /** The address ends with the name under which the service keeps the dataset. */
      commitDataset: (id: string, address: string, dataset: string) =>
        work(id, (server) => datasets.commit(server, nameAt(address), () => readable(dataset))),
      deleteDataset,
      deleteDatasetByName: (id: string, _url: string, _datasource: string, dataset: string) =>
        deleteDataset(id, dataset),
    },
    JSQueryService: {
      createObj: async (url: string) => ({ _queryServiceId_: all.hold({ url }) }),
      query,
      // The dataset is named by the end of the address, but the request goes to the address stored
      // under the id.
      queryByUrl: (id: string, address: string, parameter: string, _value?: unknown) =>
        query(id, parameter, nameAt(address)),
    },
    JSServiceQueryParameter: {
      createObj: async () => held.settings.hold({}),
      setAttributeFilter: async (id: string, filter: string) => {
        held.settings.of(id).filter = filter
      },
    },

    /** The queue of the team, which knows by the session who we are. */
    JSAMQPManager: {
      createObj: async () => ({ _AMQPManagerId: queue.hold('manager') }),
      async connection(id: string, { gateway, userId }: { gateway: string; userId: string }) {
        // The result isn't needed: the look-up comes first so that an id which the table refuses
        // never reaches the message service.
        queue.of(id)
        return { isConnection: await services.OMessageService.joinService(id, gateway, userId) }
      },
      /** From now on letters come as the event of the message service, whatever the queue is called. */
      newReceiver: async (id: string, _name: unknown) => {
        queue.of(id)
        // The receiver's id is given out only after receiving has started, so a refusal leaves no
        // handle behind.
        if (!(await services.OMessageService.startReceiveMessage()))
          throw new Error('Another device of this account receives')
        return { AMQPReceiverId: queue.hold('receiver') }
      },
      newSender: async (id: string) => {
        queue.of(id)
        return { AMQPSenderId: queue.hold('sender') }
      },
      async disconnection(id: string) {
        queue.of(id)
        // Leaves under the same id with which connection joined, so both must be called on the
        // same manager.
        await services.OMessageService.leaveService(id)
      },
    },
    JSAMQPSender: {
      /** The queue takes letters as the chat writes them, and no other text. */
      async sendMessage(id: string, message: string, receiver: string, _more?: unknown) {
        queue.of(id)
        // The message service answers a failure with a false value, which becomes an error here so
        // that callers can't overlook it.
        if (!(await services.OMessageService.sendMessage(message, receiver)))
          throw new Error("The letter was refused or didn't arrive")
      },
    },
  }
}
