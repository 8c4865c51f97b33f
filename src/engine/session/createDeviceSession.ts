import { cleanPath } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { allLayers } from '../document/layerTree'
import type { DeviceSession, Events, MapSession } from '../session'

/** The open map, when there is one, says where its data lies, and its view follows what happens to them. */
export function createDeviceSession(
  data: Remote<DataService>,
  events: Events,
  map: Pick<MapSession, 'document' | 'view' | 'onDocument'>,
): DeviceSession {
  const datasources = new Map<string, string>()
  const opening = new Map<string, Promise<void>>()
  /** Aliases that the open map, or one before it, has used. */
  const used = new Set<string>()
  let account = '/Quorvi/User/Customer'

  map.onDocument((document) => {
    for (const { alias } of document?.datasources ?? []) used.add(alias)
  })

  const close = async (alias: string) => {
    await opening.get(alias)?.catch(() => {})
    const path = datasources.get(alias)
    if (!path) return
    datasources.delete(alias)
    // What was deleted meanwhile is closed already, and must not keep the others open.
    await data.closeDatasource(path).catch((error: Error) => {
      if (error.name !== 'NotFound') throw error
    })
  }

  /** Callers know datasources by their places, too: a new one stands before the one that is named, or last. */
  const insert = (alias: string, file: string, before?: string) => {
    datasources.set(alias, file)
    const all = [...datasources]
    const place = all.findIndex(([each]) => each === before)
    for (const [each, path] of place < 0 ? [] : all.slice(place, -1)) {
      datasources.delete(each)
      datasources.set(each, path)
    }
  }

  /** An open file that was deleted is open no longer, and another may lie in its place. */
  const isThere = (path: string) =>
    data.datasource(path).then(
      () => true,
      () => false,
    )

  return {
    data,
    events,

    get account() {
      return account
    },
    setAccount(folder) {
      account = cleanPath(folder)
    },

    path: (alias) => datasources.get(alias),
    datasources,
    async openDatasource(alias, path, before) {
      while (opening.has(alias)) await opening.get(alias)?.catch(() => {})
      const wanted = path && cleanPath(path)
      const present = datasources.get(alias)
      if (present && !wanted) return
      if (present && present !== wanted) throw new Error(`Another datasource is open as "${alias}"`)
      const linked = map.document?.datasources.find((link) => link.alias === alias)
      const file = wanted || linked?.server || `${account}/Data/Datasource/${fileNameOf(alias)}.pqb`
      const open = async () => {
        if (present && (await isThere(file))) return
        await data.openDatasource(file)
        insert(alias, file, before)
        for (const { layer } of allLayers(map.document?.layers ?? []))
          if (layer.kind !== 'group' && layer.alias === alias) map.view?.refresh(file, layer.dataset)
      }
      const opened = open()
      opening.set(alias, opened)
      await opened.finally(() => opening.delete(alias))
    },
    async closeDatasource(alias) {
      if (alias) return close(alias)
      const needed = new Set(map.document?.datasources.map((link) => link.alias))
      for (const each of [...used].filter((each) => !needed.has(each))) {
        used.delete(each)
        await close(each)
      }
    },
    onlineSources: new Map(),
    dataChanged(path, dataset) {
      map.view?.refresh(path, dataset)
      events.emit('dataChanged', { path, dataset })
    },
  }
}
