import { appState } from '@/platform/appState'
import { tellDeviceFault } from '@/platform/files/deviceFault'
import type { KeyValueStore } from '@/platform/storage/keyValueStore'

type Slices = Readonly<Record<string, unknown>>

interface Source<State> {
  getState(): State
  subscribe(listener: () => void): () => void
}

/** By name. */
export type Lists = ReadonlyMap<string, readonly unknown[]>

interface Kept<State> {
  names: readonly string[]
  /** What is written of a slice. */
  lasting(name: string, slice: unknown): unknown
  /** What is too long to be written at every change. Each list is a record of its own, written when it has changed. */
  longLists(state: State): Lists
  /** Puts such lists back into a slice that was read. */
  complete(name: string, slice: unknown, lists: Lists): unknown
  /** Puts slices that were read into the store and answers the names of those that are no good. */
  restore(slices: Slices): string[]
}

export interface Persistor {
  /** Fulfilled when what was kept is in the store. It never fails: what can't be read starts anew. */
  readonly restored: Promise<void>
  /**
   * Keeps every change from now on. Only the tab that holds the device may do so: two would overwrite each other.
   * Call the answer when another tab takes over: it writes what is still waiting and ends this.
   */
  keepChanges(): () => Promise<void>
  /** Fulfilled once everything that is in the store now is on the device. While that refuses, it waits. */
  kept(): Promise<void>
}

const key = 'root'
const listKey = `${key}, list `

/** Each slice is kept as a JSON text of its own, so that a damaged one leaves the others whole. */
export function persist<State extends Slices>(
  store: Source<State>,
  { names, lasting, longLists, complete, restore }: Kept<State>,
  storage: KeyValueStore,
): Persistor {
  let texts: Record<string, string> = {}
  let written: Slices = {}
  let writtenLists: Lists = new Map()
  let mayWrite = true
  /** Writes are counted, so that whoever waits for one knows it from those before. */
  let begun = 0
  let ended = 0
  let waiting: { write: number; tell: () => void }[] = []

  const read = async () => {
    try {
      texts = { ...(await storage.get<Record<string, string>>(key)) }
      writtenLists = await readLists(storage)
    } catch (error) {
      // What can't be reached now may be whole, so nothing may take its place.
      mayWrite = false
      console.error(`The settings can't be read: ${error}`)
    }
    const slices = new Map<string, unknown>()
    for (const name of names)
      if (texts[name] !== undefined) slices.set(name, complete(name, parsed(texts[name]), writtenLists))
    for (const name of restore(Object.fromEntries(slices))) {
      console.warn(`What was kept of "${name}" can't be used. It starts anew, the old text stays aside.`)
      const text = JSON.stringify(slices.get(name)) ?? texts[name]
      await storage.set(`${key}, unusable ${name}`, text).catch(() => {})
      delete texts[name]
    }
    const lists = longLists(store.getState())
    // An earlier version has kept them within their slices: then all is written once more, each to its place.
    if (!sameItems([...lists.keys()].sort(), [...writtenLists.keys()].sort())) return
    written = store.getState()
    writtenLists = lists
  }
  const restored = read()

  const changedNames = () => {
    const state = store.getState()
    return mayWrite ? names.filter((name) => state[name] !== written[name]) : []
  }
  /** False when the device refuses. */
  const write = async () => {
    const changed = changedNames()
    if (changed.length === 0) return true
    const [before, listsBefore] = [written, writtenLists]
    const state = store.getState()
    written = state
    writtenLists = longLists(state)
    const number = ++begun
    try {
      for (const name of changed) texts[name] = JSON.stringify(lasting(name, state[name]))
      await storage.setAll(new Map([[key, texts], ...changedLists(listsBefore, writtenLists)]))
      ended = number
      for (const { write, tell } of waiting) if (write <= ended) tell()
      waiting = waiting.filter(({ write }) => write > ended)
      return true
    } catch (error) {
      written = before
      writtenLists = listsBefore
      tellDeviceFault(error)
      console.error(`The settings can't be kept: ${error}`)
      return false
    }
  }

  return {
    restored,
    keepChanges() {
      let isWriting = false
      // Browsers drop most of what a page writes while it ends, so a change is written at once. What comes while that
      // takes is written together.
      const changed = async () => {
        if (isWriting) return
        isWriting = true
        // Nothing may be awaited between the last look and the end: a change that comes then would wait for the next one.
        while (changedNames().length > 0 && (await write()));
        isWriting = false
      }
      const started = restored.then(() => {
        void changed()
        return [store.subscribe(changed), appState.onChange((isActive) => void (isActive || write()))]
      })
      return async () => {
        for (const end of await started) end()
        await write()
      }
    },
    kept() {
      const write = changedNames().length > 0 ? begun + 1 : begun
      return new Promise((tell) => {
        if (mayWrite && write <= ended) tell()
        else waiting.push({ write, tell })
      })
    },
  }
}

async function readLists(storage: KeyValueStore): Promise<Lists> {
  const keys = (await storage.keys()).filter((each) => each.startsWith(listKey))
  const texts = await Promise.all(keys.map((each) => storage.get<string>(each)))
  return new Map(keys.map((each, index) => [each.slice(listKey.length), JSON.parse(texts[index] ?? '[]')]))
}

function changedLists(before: Lists, now: Lists): [string, unknown][] {
  const gone = [...before.keys()].filter((name) => !now.has(name))
  const changed = [...now].filter(([name, list]) => !sameItems(list, before.get(name)))
  return [
    ...gone.map((name): [string, unknown] => [listKey + name, undefined]),
    ...changed.map(([name, list]): [string, unknown] => [listKey + name, JSON.stringify(list)]),
  ]
}

const sameItems = (list: readonly unknown[], other: readonly unknown[] = []) =>
  list === other || (list.length === other.length && list.every((item, index) => item === other[index]))

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
