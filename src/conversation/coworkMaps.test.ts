import { beforeEach, expect, test, vi } from 'vitest'
import type { StoredObject } from '@/bridge/EngineBridge'
import type { KeyValueStore } from '@/platform/storage/keyValueStore'

type Letter = Parameters<typeof import('./coworkOperations').handleCowork>[0]
type Device = Awaited<ReturnType<typeof open>>

const cowork = 'Group_Cowork_1_ann'
const talk = 'Group_1_ann'
const names = ['ann', 'bo', 'cy', 'di'] as const
type Name = (typeof names)[number]
const layerInfo = { path: 'Wells@Field', name: 'Wells@Field', caption: 'Wells' } as StoredObject['layerInfo']

/** What outlives a page, by the name of its user. */
let kept: Record<Name, Map<string, KeyValueStore>>
let letters: Record<Name, string[]>
/** Who gets what goes to the cowork, and who finds no way to the broker. */
let members: Set<Name>
let cutOff: Set<Name>
/** Where the objects lie on each map. */
let maps: Record<Name, Map<string, unknown>>
let devices: Partial<Record<Name, Device>>

beforeEach(() => {
  const each = <Value>(make: () => Value) => ({ ann: make(), bo: make(), cy: make(), di: make() })
  kept = each(() => new Map())
  letters = each(() => [])
  maps = each(() => new Map())
  members = new Set()
  cutOff = new Set()
  devices = {}
})

const turns = async () => {
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setImmediate(resolve))
}

/** A page of its own: nothing of the others, nor of the former one, is in its memory. */
async function open(name: Name) {
  vi.resetModules()
  const user = { userId: name, nickname: name }
  vi.doMock('./currentUser', () => ({ me: () => user, onlineUser: () => user }))
  vi.doMock('@/platform/storage/keyValueStore', async (original) => {
    const module = await original<typeof import('@/platform/storage/keyValueStore')>()
    const browserKeyValueStore = (store: string) => {
      if (!kept[name].has(store)) kept[name].set(store, module.memoryKeyValueStore())
      return kept[name].get(store)
    }
    return { ...module, browserKeyValueStore }
  })
  const { CoworkSession, FriendListStore, getFriend, showDrawnBefore } = await import('.')
  const { sendOwed } = await import('./owedToCowork')
  const { fakeService } = await import('@/bridge/fakeService')
  const { events } = await import('@/bridge/events')
  const { EventConst } = await import('@/bridge/EngineBridge')
  const { MessageQueueAdmin } = await import('@/utils/MessageQueueAdmin')
  vi.spyOn(MessageQueueAdmin, 'checkBinding').mockResolvedValue(true)
  vi.spyOn(MessageQueueAdmin, 'sessionsOf').mockResolvedValue([cowork])
  const group = { members: names.map((id) => ({ id, name: id })) }
  vi.spyOn(FriendListStore, 'getGroup').mockReturnValue(group as ReturnType<typeof FriendListStore.getGroup>)

  fakeService('OMessageService', {
    declareSession: () => members.add(name) && true,
    exitSession: () => !cutOff.has(name) && (members.delete(name) || true),
    sendMessage(text: string, to: string) {
      if (cutOff.has(name)) return false
      for (const reader of to === cowork ? members : [to as Name])
        if (reader !== name) letters[reader].push(text)
      return true
    },
  })
  const map = maps[name]
  let isOver = false
  const keyOf = (id: number, owner: string) => `${owner} ${id}`
  const put = async (_: string, id: number, owner: string, place: unknown) => {
    await turns()
    return Boolean(map.set(keyOf(id, owner), place))
  }
  fakeService('OMap', {
    isUserGeometryExist: (_: string, id: number, owner: string) => map.has(keyOf(id, owner)),
    isUserGeometryLike: (_: string, id: number, owner: string, place: unknown) =>
      map.get(keyOf(id, owner)) === place,
    addUserGeometry: put,
    updateUserGeometry: put,
    removeUserGeometry: (_: string, id: number, owner: string) => map.delete(keyOf(id, owner)),
    noteAddedGeometry: () => true,
    getUserAddGeometry: () =>
      isOver ? new Promise(() => {}) : { geoID: 1, geoType: 1, geometry: map.get(keyOf(1, name)) },
    getUserEditGeometry: (_: string, id: number) => map.get(keyOf(id, 'ann')),
  })
  /** All is about the first object that Ann draws. */
  const store = (done: 'added' | 'edited' | 'deleted', place?: string) => {
    if (place) map.set('ann 1', place)
    else map.delete('ann 1')
    const fieldInfo = Object.entries({ geoID: 1, userID: 'ann' }).map(([name, value]) => ({ name, value }))
    events.emit(EventConst.USER_GEOMETRY_STORED, { done, layerInfo, fieldInfo, id: 1, geometryType: 1 })
  }
  return {
    async joins() {
      expect(await getFriend().joinCowork(cowork, talk)).toBe(true)
      await showDrawnBefore()
    },
    ends() {
      isOver = true
      delete devices[name]
    },
    leaves: () => getFriend().leaveCowork(),
    draws: () => store('added', 'where Ann drew it'),
    moves: () => store('edited', `where ${name} moved it`),
    deletes: () => store('deleted'),
    async hears() {
      for (const text of letters[name].splice(0)) await getFriend().handleCowork(JSON.parse(text) as Letter)
    },
    async takes() {
      for (const { messageID, consume } of CoworkSession.messages)
        if (!consume) await CoworkSession.update(messageID, false)
    },
    loses: () => void cutOff.add(name),
    async finds() {
      cutOff.delete(name)
      await sendOwed()
    },
  }
}

/** "ann draws"; "bo takes while bo moves" for what happens at once; "ends" is the death of a page. */
async function play(step: string): Promise<void> {
  const deeds = step.split(' while ').map(async (deed) => {
    const [name, what] = deed.split(' ') as [Name, keyof Device]
    devices[name] ??= await open(name)
    await devices[name][what]()
  })
  await Promise.all(deeds)
  await turns()
}

test.each([
  {
    when: 'a welcome that found no way for long tells of an object that is deleted meanwhile',
    steps:
      'ann draws, bo hears, bo takes, cy joins, bo loses, bo hears, ann deletes, ann hears, cy hears, cy takes, bo finds',
    places: [],
  },
  {
    when: 'somebody moves an object while the move of somebody else comes onto the map',
    steps: 'ann hears, ann draws, bo hears, bo takes, ann moves, bo hears, bo takes while bo moves',
    places: ['where ann moved it'],
  },
  {
    when: 'the page ends in the moment in which an object is stored, and is back',
    steps: 'ann draws while ann ends, ann joins',
    places: ['where Ann drew it'],
  },
  {
    when: 'who drew it left before naming anybody',
    steps: 'ann draws, ann leaves, ann ends',
    places: ['where Ann drew it'],
  },
  {
    when: 'who drew it and one of those who could tell of it have gone',
    steps: 'cy joins, bo leaves, bo ends, ann draws, cy hears, di joins, ann ends',
    places: ['where Ann drew it'],
  },
  {
    when: 'the only one who knew of it ended before hearing that somebody had come, and is back',
    steps: 'ann draws, bo hears, ann leaves, ann ends, cy joins, bo ends, bo joins',
    places: ['where Ann drew it'],
  },
])('all maps are the same when $when', async ({ steps, places }) => {
  for (const step of ['ann joins', 'bo joins', ...steps.split(', ')]) await play(step)
  const present = names.filter((name) => devices[name])
  for (let round = 0; round < 3; round++)
    for (const does of ['finds', 'hears', 'takes']) for (const name of present) await play(`${name} ${does}`)
  expect(present.map((name) => [...maps[name].values()])).toEqual(present.map(() => places))
})
