import { type AppState, appState } from '../appState'
import type { KeyValueStore } from './keyValueStore'

type Notes = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>
/** Without a value, the record goes. */
type Entry = readonly [key: string, value?: unknown]

/**
 * Browsers now and then drop what their database was told to write just before the page ended. What is still on its way when
 * the application leaves the foreground is noted in a simpler place, and written by the next page before it reads.
 * For records that JSON can hold, and no secrets.
 */
export function outlivingPage(
  records: KeyValueStore,
  name: string,
  notes: Notes | undefined = pageNotes(),
  app: AppState = appState,
): KeyValueStore {
  const note = `quorvi-${name}`
  const underway = new Set<readonly Entry[]>()
  let isNoted = false

  const writeNote = () => {
    if (!notes || app.isActive() || underway.size === 0) return
    try {
      notes.setItem(note, JSON.stringify([...underway].flat()))
      isNoted = true
    } catch (error) {
      console.warn(`There is no room for a note of what "${name}" is to get: ${error}`)
    }
  }
  app.onChange(writeNote)

  const takeOver = async () => {
    const left = notes?.getItem(note)
    if (!left) return
    const entries: Entry[] = JSON.parse(left)
    await records.setAll(new Map(entries.map(([key, value]) => [key, value ?? undefined])))
    notes?.removeItem(note)
  }
  let takingOver: Promise<void> | undefined
  const ready = () => {
    takingOver ??= takeOver()
    return takingOver
  }

  const write = async (entries: readonly Entry[], work: () => Promise<void>) => {
    await ready()
    underway.add(entries)
    writeNote()
    try {
      await work()
    } finally {
      underway.delete(entries)
      if (isNoted && underway.size === 0) {
        notes?.removeItem(note)
        isNoted = false
      }
    }
  }

  return {
    get: (key) => ready().then(() => records.get(key)),
    keys: () => ready().then(() => records.keys()),
    set: (key, value) => write([[key, value]], () => records.set(key, value)),
    setAll: (values) => write([...values], () => records.setAll(values)),
    remove: (key) => write([[key]], () => records.remove(key)),
  }
}

/** Some browsers refuse even to be asked for it. */
export function pageNotes(): Notes | undefined {
  try {
    return localStorage
  } catch {
    return undefined
  }
}
