/*
 * Plays several pages in turn over shared records and notes. Each call of open stands for a page
 * with its own foreground state, so what one page loses can be looked for from the next.
 */
import { expect, test, vi } from 'vitest'
import { memoryKeyValueStore } from './keyValueStore'
import { outlivingPage } from './outlivingPage'

test('what the browser drops as the page ends is there for the next page, and never comes back later', async () => {
  const noted = new Map<string, string>()
  const notes = {
    getItem: (key: string) => noted.get(key) ?? null,
    setItem: (key: string, value: string) => void noted.set(key, value),
    removeItem: (key: string) => void noted.delete(key),
  }
  const records = memoryKeyValueStore()
  const open = (database = records) => {
    let isActive = true
    let told = (_: boolean) => {}
    const onChange = (listener: typeof told) => {
      told = listener
      return () => {}
    }
    const hide = () => {
      isActive = false
      told(false)
    }
    return { hide, kept: outlivingPage(database, 'test', notes, { isActive: () => isActive, onChange }) }
  }
  await records.set('road', 'old')

  const dropped = { ...records, setAll: () => new Promise<void>(() => {}) }
  const first = open(dropped)
  await first.kept.get('color')
  void first.kept.setAll(new Map([['color', 'red']]))
  // One turn lets the write get past ready() and count as underway before the page hides.
  await Promise.resolve()
  first.hide()
  // Written while hidden, this renews the note at once. Red stands before blue in it and the later
  // entry wins; the undefined of road becomes null in JSON and is turned back, which removes the
  // record.
  void first.kept.setAll(new Map(Object.entries({ color: 'blue', road: undefined })))
  await Promise.resolve()

  const { kept, hide } = open()
  expect([await kept.get('color'), await kept.keys()]).toEqual(['blue', ['color']])
  hide()
  // Noted as well, but the note goes once the write is done, so the next page has nothing older to
  // write over green.
  await kept.set('color', 'green')
  expect(await open().kept.get('color')).toBe('green')
})

test('a browser that refuses notes keeps records all the same', async () => {
  vi.stubGlobal('document', { visibilityState: 'hidden', addEventListener() {} })
  const refuse = vi.fn(() => {
    throw new Error('SecurityError')
  })
  // Throws on mere access, which pageNotes catches, leaving no notes.
  Object.defineProperty(globalThis, 'localStorage', { configurable: true, get: refuse })
  const kept = outlivingPage(memoryKeyValueStore(), 'test')
  await kept.set('color', 'red')
  expect(await kept.get('color')).toBe('red')
  expect(refuse).toHaveBeenCalled()
})
