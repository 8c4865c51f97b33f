/*
 * Runs the friend list store against files in memory and a pretended online service, whose items
 * live in `items`. Switches make that service fail, and fake timers bring on the store's retry
 * without waiting. The store, the device and the service are made once, so the tests build on each
 * other and have to run in this order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'

/** What the service keeps under a number: the text of a file, and its name. */
const items = new Map<string, { fileName: string; text: string }>()
/**
 * While false, looking up the list fails, so a sync can't even read. `isFull` fails only the
 * upload, after reading has worked.
 */
let isReachable = true
let isFull = false
const done: string[] = []

// Vitest lifts this above the imports. `device`, declared further down, is touched only once a
// method runs.
vi.mock('@/bridge/EngineBridge', async (original) => ({
  ...(await original<object>()),
  contentServer: () => ({
    async named(name: string) {
      if (!isReachable) throw new Error('no network')
      const found = [...items].filter(([, { fileName }]) => fileName === name)
      return found.map(([id]) => ({ id, lastModfiedTime: Number(id) })).reverse()
    },
    download: async (id: string, path: string) => device.write(path, items.get(id)!.text),
    async upload(path: string, fileName: string) {
      if (isFull) throw new Error('no room')
      // `push` answers the new length, so the first upload gets id 1; removals count as well.
      const id = String(done.push(`sent ${fileName}`))
      items.set(id, { fileName, text: await device.readText(path) })
    },
    async removeData(id: string) {
      done.push(`removed ${id}`)
      return items.delete(id)
    },
  }),
}))

const device = new DeviceFiles(memoryStore(1_000_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
/**
 * Imported here, not at the top, so that the files are attached before the store loads.
 */
const { FriendListStore } = await import('./FriendListStore')

const ann = { userType: 'common_user', userName: 'ann', userId: '1' }
const friend = (name: string) => ({ id: name, name, markName: name, info: { isFriend: 1 as const } })
const names = () => FriendListStore.getFriendList()?.userInfo.map(({ name }) => name)
/**
 * One inner list per stored copy: `[['bo']]` also proves that no second copy is left.
 */
const online = () =>
  [...items.values()].map(({ text }) => JSON.parse(text).userInfo.map(({ name }: { name: string }) => name))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'warn').mockReturnValue()
})

test('friends who were added without a network reach the other devices later, and those of the others stay', async () => {
  expect(await FriendListStore.initFriendList(ann)).toBe(true)
  await FriendListStore.addToFriendList(friend('bo'))
  await vi.waitFor(() => expect(online()).toEqual([['bo']]))

  isReachable = false
  await FriendListStore.addToFriendList(friend('cy'))
  await FriendListStore.modifyFriendList('bo', 'Bobo')
  const elsewhere = { rev: 9, user: '1', userInfo: [friend('bo'), friend('di')], groupInfo: [] }
  // Another device's copy: 50 is higher than the ids given so far, so it counts as the newest.
  items.set('50', { fileName: 'friend.list', text: JSON.stringify(elsewhere) })
  expect(await FriendListStore.initFriendList(ann)).toBe(false)
  expect(names()).toEqual(['bo', 'cy'])

  isReachable = true
  // As long as the store's pause before a retry; the work that this starts isn't awaited, hence
  // `waitFor`.
  await vi.advanceTimersByTimeAsync(30_000)
  await vi.waitFor(() => expect(online()).toEqual([['bo', 'di', 'cy']]))
  expect(FriendListStore.getFriend('bo')?.markName).toBe('Bobo')
  // The old copies stood until the new one was there.
  expect(done.slice(-3)).toEqual(['sent friend.list.zip', 'removed 1', 'removed 50'])
})

test('a service that takes nothing still says who is a friend, and gets the rest later', async () => {
  isFull = true
  await FriendListStore.addToFriendList(friend('ed'))
  // True in spite of the failed upload, because the online list could be read.
  expect(await FriendListStore.initFriendList(ann)).toBe(true)
  isFull = false
  await vi.advanceTimersByTimeAsync(30_000)
  await vi.waitFor(() => expect(online()).toEqual([['bo', 'di', 'cy', 'ed']]))
})

test('the list stays while it is read anew, and goes with its account', async () => {
  const seen: unknown[] = []
  const end = FriendListStore.subscribe(() => seen.push(names()))
  await FriendListStore.initFriendList(ann)
  // Had the list been cleared before rereading, `undefined` would be among these.
  expect(seen.every((list) => Array.isArray(list))).toBe(true)
  end()
  expect(await FriendListStore.initFriendList({ userType: 'probation_user', userName: 'Customer' })).toBe(
    false,
  )
  expect(names()).toBeUndefined()
})

test('a list that can not be read is never taken for an empty one', async () => {
  const before = await device.readText('/Quorvi/User/ann/Data/Temp/friend.list')
  const read = vi.spyOn(device, 'readText').mockRejectedValue(new Error('busy'))
  // The former test left no list in memory, so the edit has to wait for this failed read and
  // rejects before it writes.
  FriendListStore.initLocalFriendList(ann)
  await expect(FriendListStore.addToFriendList(friend('ed'))).rejects.toThrow('busy')
  read.mockRestore()
  expect(await device.readText('/Quorvi/User/ann/Data/Temp/friend.list')).toBe(before)
})
