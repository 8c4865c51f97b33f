import { cleanPath } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { allLayers } from '../document/layerTree'
import { sameParts } from '../document/sameParts'
import type { MapDocument } from '../document/types'
import type { History, Session } from '../session'
import type { DrawnMap } from '../view/types'
import { createEvents } from './events'
import { MapHistory, sameContent } from './MapHistory'
import { lookFrom } from './place'

export function createSession(data: Remote<DataService>, events = createEvents()): Session {
  const listeners = new Set<(document: MapDocument | null) => void>()
  const datasources = new Map<string, string>()
  const opening = new Map<string, Promise<void>>()
  /** Aliases that the open map, or one before it, has used. */
  const used = new Set<string>()
  /** What silent changes have made of documents: one that is being written is still known by its old self. */
  const silently = new WeakMap<MapDocument, MapDocument>()
  const asItIsNow = (document: MapDocument): MapDocument => {
    let now = document
    for (let next = silently.get(now); next; next = silently.get(now)) now = next
    return now
  }
  let account = '/Quorvi/User/Customer'
  let saved: MapDocument | null = null
  let mapPath = ''
  let view: DrawnMap | null = null
  let lent: History | null = null

  const show = () => {
    for (const { alias } of past.document?.datasources ?? []) used.add(alias)
    view?.show(past.document)
    for (const listener of [...listeners]) listener(past.document)
  }
  const past = new MapHistory(show)
  const shown = () => lent ?? past

  const open = (): MapDocument => {
    if (!past.document) throw new Error('No map is open')
    return past.document
  }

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

  /** An open file that was deleted is open no longer, and another may lie in its place. */
  const isThere = (path: string) =>
    data.datasource(path).then(
      () => true,
      () => false,
    )

  const session: Session = {
    data,
    events,

    get account() {
      return account
    },
    setAccount(folder) {
      account = cleanPath(folder)
    },

    get document() {
      return past.document
    },
    get saved() {
      return saved
    },
    get modified() {
      return Boolean(past.document && saved && !sameContent(past.document, saved))
    },
    get mapPath() {
      return mapPath
    },
    change(next, { silent = false, trial = false } = {}) {
      const before = open()
      const after = next(before)
      if (after === before) return
      if (silent) {
        const done = new Map([[before, after]])
        silently.set(before, after)
        const once = (document: MapDocument) => {
          const changed = done.get(document) ?? whereItApplies(next, document)
          done.set(document, changed)
          if (changed !== document) silently.set(document, changed)
          return changed
        }
        past.rewrite(once)
        saved = saved && once(saved)
      } else past.change(after, trial)
      show()
    },
    restore(document, from = document) {
      const whole = sameParts(asItIsNow(document), open())
      if (!past.backTo(whole, asItIsNow(from))) past.change(whole)
      show()
    },
    replace(document, path = '') {
      past.start(document)
      lent = null
      saved = document
      mapPath = path
      show()
      events.emit('mapReplaced', document)
    },
    markSaved(path, document = open()) {
      saved = asItIsNow(document)
      mapPath = path
      events.emit('mapSaved', path)
    },
    history: {
      get count() {
        return shown().count
      },
      get index() {
        return shown().index
      },
      undo: (index) => shown().undo(index),
      redo: (index) => shown().redo(index),
      clear: () => shown().clear(),
      add: (step) => past.add(step),
      settle: () => past.settle(),
      remove: (first, last) => past.remove(first, last),
      lend(history) {
        lent = history
      },
    },
    onDocument(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    path: (alias) => datasources.get(alias),
    datasources,
    async openDatasource(alias, path) {
      while (opening.has(alias)) await opening.get(alias)?.catch(() => {})
      const wanted = path && cleanPath(path)
      const present = datasources.get(alias)
      if (present && !wanted) return
      if (present && present !== wanted) throw new Error(`Another datasource is open as "${alias}"`)
      const linked = past.document?.datasources.find((link) => link.alias === alias)
      const file = wanted || linked?.server || `${account}/Data/Datasource/${fileNameOf(alias)}.pqb`
      const open = async () => {
        if (present && (await isThere(file))) return
        await data.openDatasource(file)
        datasources.set(alias, file)
        for (const { layer } of allLayers(past.document?.layers ?? []))
          if (layer.kind !== 'group' && layer.alias === alias) view?.refresh(file, layer.dataset)
      }
      const opened = open()
      opening.set(alias, opened)
      await opened.finally(() => opening.delete(alias))
    },
    async closeDatasource(alias) {
      if (alias) return close(alias)
      const needed = new Set(past.document?.datasources.map((link) => link.alias))
      for (const each of [...used].filter((each) => !needed.has(each))) {
        used.delete(each)
        await close(each)
      }
    },
    onlineSources: new Map(),
    dataChanged(path, dataset) {
      view?.refresh(path, dataset)
      events.emit('dataChanged', { path, dataset })
    },

    get view() {
      return view
    },
    setView(next) {
      // Whoever comes back to the map finds it where it was left.
      if (view && past.document) lookFrom(session, {})
      view = next
      view?.show(past.document)
      events.emit('viewReplaced', view)
    },
  }
  return session
}

/** What is changed may not have been there yet in a document of before: that one stays as it is. */
function whereItApplies(next: (document: MapDocument) => MapDocument, document: MapDocument): MapDocument {
  try {
    return next(document)
  } catch {
    return document
  }
}
