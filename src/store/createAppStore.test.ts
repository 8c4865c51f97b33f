/*
 * Runs whole stores over a storage in memory and checks which parts of their state outlive them. A
 * restart is a second `start()` on the same `storage`, so whatever the new store shows beyond its
 * initial state has gone through that storage. Writing begins with `persistor.keepChanges()`, and
 * the function it returns ends the keeping and can be awaited. Seeds under `root` hold one JSON
 * text per slice.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { appState } from '@/platform/appState'
import { type KeyValueStore, memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { createAppStore } from './createAppStore'
import { addChat, editChat, setCoworkNewMessage } from './slices/chat'
import { setMapSearchHistory } from './slices/histories'
import { setNavigationHistory } from './slices/setting'
import { setCurrentSymbol, setCurrentSymbols } from './slices/symbol'
import { setToolbarStatus } from './slices/toolbarStatus'
import { setUsers } from './slices/user'

/**
 * Set by the mock below once something registers with `appState.onChange`. Calling it earlier
 * would fail, and only the latest listener hears it.
 */
let hidePage: () => void
let storage: KeyValueStore
beforeEach(() => {
  storage = memoryKeyValueStore()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(appState, 'onChange').mockImplementation((listener) => {
    hidePage = () => listener(false)
    return () => {}
  })
})

/**
 * Waits for `restored`, or a test would still see the initial state. A Redux store's functions
 * don't depend on `this`, so they can be spread and taken apart.
 */
async function start() {
  const { store, persistor } = createAppStore(storage)
  await persistor.restored
  return { ...store, persistor }
}

const place = { x: 1, y: 2, pointName: 'Pier', address: 'Harbour' }

test('what is kept comes back after a restart, even when the page is closed at once', async () => {
  const first = await start()
  first.persistor.keepChanges()
  await first.dispatch(setMapSearchHistory([place]))
  await first.dispatch(setCurrentSymbol({ id: 5, type: 1 }))
  await first.dispatch(setCurrentSymbols([{ id: 6, name: 'of a long list' }]))
  await first.dispatch(setToolbarStatus({ canUndo: true }))
  await first.dispatch(setCoworkNewMessage(3))
  // Nothing is awaited between this and the next start, so the write must be far enough along for
  // a new store to read it.
  hidePage()

  const { histories, symbol, toolbarStatus, chat } = (await start()).getState()
  // The list that it counts went with the page.
  expect(chat.coworkNewMessage).toBe(0)
  expect(histories.mapSearchHistory).toEqual([place])
  expect(symbol).toMatchObject({ latestSymbols: [{ id: 5, type: 1 }], currentSymbol: {} })
  expect(toolbarStatus.canUndo).toBe(false)
  expect(JSON.stringify(await storage.get('root'))).not.toContain('of a long list')
})

test('a choice is written at once, also right behind a change that nobody keeps', async () => {
  const { dispatch, persistor } = await start()
  persistor.keepChanges()
  await persistor.restored
  void dispatch(setToolbarStatus({ canUndo: true }))
  void dispatch(setMapSearchHistory([place]))
  // Each attempt builds a new store, so the poll sees what was written and not what the first
  // store has in memory. Neither `hidePage` nor the end of keeping helps the write along.
  await expect.poll(async () => (await start()).getState().histories.mapSearchHistory).toEqual([place])
})

test('each account finds the places and ways again that it looked for, and none of another one', async () => {
  // Earlier versions didn't say whose they are.
  await storage.set('root', { histories: JSON.stringify({ mapSearchHistory: [place] }) })
  const way = { sx: 1, sy: 2, ex: 3, ey: 4, address: 'Pier---Yard', start: 'Pier', end: 'Yard' }
  const found = async ({ dispatch, getState }: Awaited<ReturnType<typeof start>>, userName: string) => {
    await dispatch(setUsers([{ userName, userType: 'common_user' }]))
    const { histories, setting } = getState()
    return [histories.mapSearchHistory, setting.navigationhistory]
  }
  const first = await start()
  first.persistor.keepChanges()
  // The seed names no owner, so Ann, who comes first, takes it over. Bob then has no entry in
  // `ofOthers` and gets two empty lists, while Ann's place and way move into an entry under her
  // name.
  expect(await found(first, 'Ann')).toEqual([[place], []])
  await first.dispatch(setNavigationHistory([way]))
  expect(await found(first, 'Bob')).toEqual([[], []])
  await first.persistor.kept()

  const next = await start()
  // Bob came back as the owner, so nothing moves for him. Ann's turn takes her entry out of
  // `ofOthers` again.
  expect(await found(next, 'Bob')).toEqual([[], []])
  expect(await found(next, 'Ann')).toEqual([[place], [way]])
})

test('a second tab writes nothing', async () => {
  // Without `keepChanges` the change stays in this store's memory.
  const second = await start()
  await second.dispatch(setMapSearchHistory([place]))
  expect(await storage.keys()).toEqual([])
})

test('an update costs nobody a setting', async () => {
  // Both slices lack fields of the present models. Those come from the initial state, such as
  // `mapScaleView`, and the kept ones stay.
  await storage.set('root', {
    setting: JSON.stringify({ language: 'FR', isAgreeToProtocol: true }),
    chat: JSON.stringify({ anna: { ben: { unReadMsg: 1, history: [] } } }),
  })
  const { setting, chat } = (await start()).getState()
  expect(setting).toMatchObject({ language: 'FR', isAgreeToProtocol: true, mapScaleView: true })
  expect(chat).toMatchObject({ coworkNewMessage: 0, anna: { ben: { unReadMsg: 1 } } })
})

const message = (msgId: number) => ({
  msgId,
  type: 1,
  originMsg: { at: msgId },
  text: `message ${msgId}`,
  unReadMsg: false,
  system: false,
})
const talk = { userId: 'anna', talkId: 'ben' }

test('a new message is written without the long history before it, which an earlier version kept with the settings', async () => {
  // Cut into lists of at most 100, these make three: 0 to 99, 100 to 199 and 200 to 249.
  const history = Array.from({ length: 250 }, (_, msgId) => message(msgId))
  const chat = {
    coworkNewMessage: 0,
    anna: { ben: { unReadMsg: 1, history }, 1: { unReadMsg: 0, history: [] } },
  }
  await storage.set('root', { chat: JSON.stringify(chat) })
  const { dispatch, persistor } = await start()
  await persistor.keepChanges()()
  // The search minds capitals, so the field `coworkNewMessage` is no hit.
  expect(JSON.stringify(await storage.get('root'))).not.toContain('message')
  expect((await start()).getState().chat).toEqual(chat)

  // Spied on only now, so that the first writing of all three lists isn't among the calls.
  const setAll = vi.spyOn(storage, 'setAll')
  const end = persistor.keepChanges()
  await dispatch(addChat({ ...talk, ...message(250), operate: 'add' }))
  await dispatch(editChat({ ...talk, msgId: 7, editItem: { text: 'mended' } }))
  await end()
  const written = setAll.mock.calls.map(([values]) => JSON.stringify([...values.values()]))
  // Message 250 goes into the third list and message 7 is in the first. The second, which holds
  // message 120, has not changed and must not be written again.
  expect(written.join()).not.toContain('message 120')
  const next = await start()
  expect(next.getState().chat).toEqual({
    ...chat,
    anna: {
      ...chat.anna,
      ben: { unReadMsg: 1, history: [...history, message(250)].with(7, { ...message(7), text: 'mended' }) },
    },
  })

  // The talk's three lists must go with it. The other talk is empty and has none, so `root` alone
  // remains.
  const endNext = next.persistor.keepChanges()
  await next.dispatch(addChat({ ...talk, operate: 'del' }))
  await endNext()
  expect(await storage.keys()).toEqual(['root'])
})

// The first text can't be parsed, the second has a number where a string belongs, and the third
// has none of the slice's fields.
test.each([
  ['cut off', '{"language":"FR'],
  ['of another kind', '{"language":7}'],
  ['no record', '[]'],
])('a slice that is %s starts anew, its text stays aside, the others come back', async (_, damaged) => {
  await storage.set('root', { setting: damaged, histories: JSON.stringify({ mapSearchHistory: [place] }) })
  const { getState, persistor } = await start()
  expect(getState().setting).toMatchObject({ language: 'CN', autoLanguage: true })
  expect(getState().histories.mapSearchHistory).toEqual([place])
  await persistor.keepChanges()()
  expect(await storage.get('root, unusable setting')).toBe(damaged)
})

test('whoever waits until the device has kept something is told when it has, not when it refuses', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { dispatch, persistor } = await start()
  const end = persistor.keepChanges()
  vi.spyOn(storage, 'setAll').mockRejectedValueOnce(new Error('full'))
  await dispatch(setMapSearchHistory([place]))
  let isKept = false
  const kept = persistor.kept().then(() => {
    isKept = true
  })
  // A timer fires after the promise callbacks that are already waiting, so a `kept` that resolved
  // too early would have set `isKept` by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(isKept).toBe(false)
  await dispatch(setToolbarStatus({ canUndo: true }))
  await kept
  expect((await start()).getState().histories.mapSearchHistory).toEqual([place])
  await end()
})

test('settings that can not be reached are never written over', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await storage.set('root', { histories: JSON.stringify({ mapSearchHistory: [place] }) })
  // Reading fails once, so this store starts without knowing of the place in storage. Writing its
  // empty list would wipe that out.
  const get = vi.spyOn(storage, 'get').mockRejectedValueOnce(new Error('locked'))
  const { dispatch, persistor } = await start()
  const end = persistor.keepChanges()
  await dispatch(setMapSearchHistory([]))
  await end()
  get.mockRestore()
  expect((await start()).getState().histories.mapSearchHistory).toEqual([place])
})

test('what callers hand in stays theirs to change', async () => {
  const { dispatch, getState } = await start()
  const originMsg = { text: 'hello' }
  await dispatch(
    addChat({
      userId: 'anna',
      talkId: 'ben',
      operate: 'add',
      msgId: 0,
      type: 1,
      originMsg,
      text: 'hello',
      unReadMsg: true,
      system: false,
    }),
  )
  // `takeCopies` clones a payload before the reducers see it, so this changes the caller's object
  // alone.
  originMsg.text = 'changed'
  expect(getState().chat).toMatchObject({
    anna: { ben: { unReadMsg: 1, history: [{ originMsg: { text: 'hello' } }] } },
  })
})
