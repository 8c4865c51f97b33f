import { createListeners } from '@/platform/listeners'
import { sameParts } from '../document/sameParts'
import type { MapDocument } from '../document/types'
import type { Events, History, MapSession } from '../session'
import type { DrawnMap } from '../view/types'
import { MapHistory, sameContent } from './MapHistory'
import { lookFrom } from './place'

interface SilentChange {
  after: MapDocument
  change: (document: MapDocument) => MapDocument
  /** It is a reason to save. */
  isUnsaved: boolean
}

export function createMapSession(events: Events): MapSession {
  const listeners = createListeners('the open map')
  /** What silent changes have made of documents: one that is being written is still known by its old self. */
  const silently = new WeakMap<MapDocument, SilentChange>()
  const asItIsNow = (document: MapDocument): MapDocument => {
    let now = document
    for (let next = silently.get(now); next; next = silently.get(now)) now = next.after
    return now
  }
  /** The same without what is a reason to save: the file doesn't have that yet. */
  const asItsFileSays = (written: MapDocument): MapDocument => {
    let inFile = written
    let now = written
    for (let next = silently.get(now); next; next = silently.get(now)) {
      if (!next.isUnsaved) inFile = inFile === now ? next.after : whereItApplies(next.change, inFile)
      now = next.after
    }
    return inFile
  }
  let saved: MapDocument | null = null
  let mapPath = ''
  let view: DrawnMap | null = null
  let lent: History | null = null

  const show = () => {
    view?.show(past.document)
    listeners.tell()
  }
  const past = new MapHistory((next) => {
    // Another system has other numbers for where the user is by now.
    if (next.crs !== past.document?.crs) lookFrom(session, {})
  }, show)
  const shown = () => lent ?? past

  const open = (): MapDocument => {
    if (!past.document) throw new Error('No map is open')
    return past.document
  }

  const session: MapSession = {
    get document() {
      return past.document
    },
    get saved() {
      return saved
    },
    get modified() {
      if (!past.document || !saved) return false
      return !sameContent(past.document, saved) || (mapPath === '' && past.hasData)
    },
    get mapPath() {
      return mapPath
    },
    change(next, { silent = false, trial = false } = {}) {
      const before = open()
      const after = next(before)
      if (after === before) return
      if (silent) {
        const isUnsaved = silent === 'unasked'
        const done = new Map([[before, after]])
        const once = (document: MapDocument) => {
          const changed = done.get(document) ?? whereItApplies(next, document)
          done.set(document, changed)
          if (changed !== document) silently.set(document, { after: changed, change: next, isUnsaved })
          return changed
        }
        past.rewrite(once)
        if (!isUnsaved) saved = saved && once(saved)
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
      saved = asItsFileSays(document)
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
    // A listener may change the map itself: the others then hear what it has become.
    onDocument: (listener) => listeners.add(() => listener(past.document)),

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
