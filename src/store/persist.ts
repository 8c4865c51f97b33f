import { appState } from '@/platform/appState'
import { tellDeviceFault } from '@/platform/files/deviceFault'
import type { KeyValueStore } from '@/platform/storage/keyValueStore'

type Slices = Readonly<Record<string, unknown>>

interface Source {
  getState(): Slices
  subscribe(listener: () => void): () => void
}

interface Kept {
  names: readonly string[]
  /** What is written of a slice. */
  lasting(name: string, slice: unknown): unknown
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
}

const key = 'root'

/** Each slice is kept as a JSON text of its own, so that a damaged one leaves the others whole. */
export function persist(store: Source, { names, lasting, restore }: Kept, storage: KeyValueStore): Persistor {
  let texts: Record<string, string> = {}
  let written: Slices = {}
  let mayWrite = true

  const read = async () => {
    try {
      texts = { ...(await storage.get<Record<string, string>>(key)) }
    } catch (error) {
      // What can't be reached now may be whole, so nothing may take its place.
      mayWrite = false
      console.error(`The settings can't be read: ${error}`)
    }
    const slices = new Map<string, unknown>()
    for (const name of names) if (texts[name] !== undefined) slices.set(name, parsed(texts[name]))
    for (const name of restore(Object.fromEntries(slices))) {
      console.warn(`What was kept of "${name}" can't be used. It starts anew, the old text stays aside.`)
      await storage.set(`${key}, unusable ${name}`, texts[name]).catch(() => {})
      delete texts[name]
    }
    written = store.getState()
  }
  const restored = read()

  /** False when there is nothing to write, or no way to. */
  const write = async () => {
    const before = written
    const state = store.getState()
    const changed = names.filter((name) => state[name] !== before[name])
    if (!mayWrite || changed.length === 0) return false
    written = state
    try {
      for (const name of changed) texts[name] = JSON.stringify(lasting(name, state[name]))
      await storage.set(key, texts)
      return true
    } catch (error) {
      written = before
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
        while (await write());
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
  }
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
