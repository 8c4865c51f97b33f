import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { appState } from '@/platform/appState'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { type Conversations, persistor, setUsers, store } from '@/store'
import { CoworkSession } from './CoworkSession'
import { FriendListStore } from './FriendListStore'
import type { FriendEntry } from './friendList'
import { createInbox } from './inbox'
import { MsgConstant } from './MsgConstant'
import { type ChatPage, setCurChat } from './openChat'
import { encoded } from './wire'

const sent: { to: string; type: number }[] = []
vi.mock('@/bridge/EngineBridge', async (original) => ({
  ...(await original<object>()),
  OMessageService: {
    async sendMessage(text: string, to: string) {
      sent.push({ to, type: JSON.parse(text).type })
      return true
    },
  },
}))
vi.mock('@/platform/storage/keyValueStore', async (original) => {
  const module = await original<typeof import('@/platform/storage/keyValueStore')>()
  return { ...module, browserKeyValueStore: module.memoryKeyValueStore }
})
vi.mock('./onlineFriendList', () => ({
  onlineFriendList: { read: async () => undefined, replace: async () => {} },
}))

const device = new DeviceFiles(memoryStore(1_000_000))
const loggedInAt = vi.fn()
const { _enqueueMessage: take } = createInbox(loggedInAt)
const told: string[] = []
let me = 1000
let letters = 0

beforeAll(async () => {
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  vi.spyOn(appState, 'onChange').mockReturnValue(() => {})
  persistor.keepChanges()
})

const people: Record<string, FriendEntry['info']['isFriend']> = { bo: 1, cy: 2, di: 0 }
const members = (...ids: string[]) => ids.map((id) => ({ id, name: id }))
/** Bo's group, in which the user is; and one that the user has left. */
const team = 'Group_1000_bo'
const other = 'Group_2000_bo'

/** A new account each time, with the same friends. The chat with Bo is open. */
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const userId = String(++me)
  const user = { userType: 'common_user', userName: userId, userId, nickname: 'Ann' }
  await store.dispatch(setUsers([user]))
  await FriendListStore.initFriendList(user)
  await FriendListStore.edit((list) => ({
    ...list,
    userInfo: Object.entries(people).map(([id, isFriend]) => ({
      id,
      name: id,
      markName: id,
      info: { isFriend },
    })),
    groupInfo: [{ id: team, groupName: 'Team', masterID: 'bo', members: members('bo', 'cy', userId) }],
  }))
  const page = {
    targetId: 'bo',
    onReceive: (id: number) => told.push(`shown ${id}`),
    showInformSpot: () => told.push('elsewhere'),
    onFriendListChanged: () => told.push('renamed'),
  }
  setCurChat(page as unknown as ChatPage, me)
  sent.length = 0
  told.length = 0
})

const history = () => {
  const talks = (store.getState().chat[String(me)] ?? {}) as Conversations
  return Object.entries(talks).flatMap(([talk, { history }]) => history.map(({ type }) => `${talk} ${type}`))
}
const friends = () =>
  Object.fromEntries(FriendListStore.getFriendList()!.userInfo.map(({ id, info }) => [id, info.isFriend]))
const groups = () =>
  Object.fromEntries(
    FriendListStore.getFriendList()!.groupInfo.map((group) => [group.id, group.members.map(({ id }) => id)]),
  )

/** Fulfilled when all of them are done. */
const deliver = (texts: readonly string[], ids = texts.map(() => `letter ${++letters}`)) =>
  Promise.all(
    texts.map((message, place) => new Promise<void>((done) => take({ message, id: ids[place]!, done }))),
  )

const letter = (type: number, from: string, message: unknown, groupID = from) =>
  encoded({ type, message, user: { id: from, name: from, groupID, groupName: 'New' }, time: 5000 } as never)

const { MSG_SINGLE, MSG_GROUP, MSG_ADD_FRIEND, MSG_DEL_FRIEND, MSG_ACCEPT_FRIEND, MSG_REJECT } = MsgConstant
const { MSG_CREATE_GROUP, MSG_REMOVE_MEMBER, MSG_DISBAND_GROUP, MSG_MODIFY_GROUP_NAME } = MsgConstant
const location = { type: 10, message: { message: 'Pier', longitude: 1, latitude: 2 } }

interface Effect {
  history?: string[]
  sent?: number[]
  told?: string[]
  friends?: Partial<typeof people>
  groups?: Record<string, string[]>
}

test.each<[string, string | (() => string | string[]), Effect]>([
  ['a word of a friend', letter(MSG_SINGLE, 'bo', 'Grüße'), { history: ['bo 1'], told: ['shown 0'] }],
  [
    'a place from somebody who was asked',
    letter(MSG_SINGLE, 'cy', location),
    { history: ['cy 10'], told: ['elsewhere'] },
  ],
  [
    'a word under the name of another talk',
    letter(MSG_SINGLE, 'cy', 'x', 'bo'),
    { history: ['cy 1'], told: ['elsewhere'] },
  ],
  ['a word of a stranger', letter(MSG_SINGLE, 'ed', 'x'), { sent: [MSG_DEL_FRIEND, MSG_REJECT] }],
  ['a word of a former friend', letter(MSG_SINGLE, 'di', 'x'), { sent: [MSG_DEL_FRIEND, MSG_REJECT] }],
  ['a word in a group', letter(MSG_GROUP, 'cy', 'x', team), { history: [`${team} 1`], told: ['elsewhere'] }],
  ['a word in a group that was left', letter(MSG_GROUP, 'cy', 'x', other), {}],

  ['a stranger who asks', letter(MSG_ADD_FRIEND, 'ed', 'x'), { history: ['1 901'] }],
  [
    'one who asks and was asked',
    letter(MSG_ADD_FRIEND, 'cy', 'x'),
    { sent: [MSG_ACCEPT_FRIEND], friends: { cy: 1 } },
  ],
  ['a friend who asks again', letter(MSG_ADD_FRIEND, 'bo', 'x'), { sent: [MSG_ACCEPT_FRIEND] }],
  [
    'a yes',
    letter(MSG_ACCEPT_FRIEND, 'cy', ''),
    { friends: { cy: 1 }, history: ['cy 903'], told: ['elsewhere'] },
  ],
  ['a yes that nobody asked for', letter(MSG_ACCEPT_FRIEND, 'ed', ''), {}],
  ['an end', letter(MSG_DEL_FRIEND, 'bo', ''), { friends: { bo: 0 } }],
  ['a refusal', letter(MSG_REJECT, 'bo', ''), { history: ['bo 920'], told: ['shown 0'] }],

  [
    'a friend who makes a group',
    () =>
      letter(
        MSG_CREATE_GROUP,
        'bo',
        { oldMembers: members('bo'), newMembers: members('ed', String(me)) },
        other,
      ),
    { groups: { [other]: ['bo', 'ed', 'me'] }, history: [`${other} 912`], told: ['elsewhere'] },
  ],
  [
    'a stranger who makes a group',
    () =>
      letter(
        MSG_CREATE_GROUP,
        'ed',
        { oldMembers: members('ed'), newMembers: members(String(me)) },
        'Group_1_ed',
      ),
    {},
  ],
  [
    'somebody who is added',
    letter(MSG_CREATE_GROUP, 'cy', { oldMembers: members('bo', 'cy'), newMembers: members('di') }, team),
    { groups: { [team]: ['bo', 'cy', 'me', 'di'] }, history: [`${team} 912`], told: ['elsewhere'] },
  ],
  [
    'somebody who leaves',
    letter(MSG_REMOVE_MEMBER, 'cy', { members: members('cy') }, team),
    { groups: { [team]: ['bo', 'me'] }, history: [`${team} 913`], told: ['elsewhere'] },
  ],
  [
    'a removal by another than the maker',
    () => letter(MSG_REMOVE_MEMBER, 'cy', { members: members(String(me)) }, team),
    {},
  ],
  [
    'one who is removed',
    () => [
      letter(MSG_GROUP, 'cy', 'x', team),
      letter(MSG_REMOVE_MEMBER, 'bo', { members: members(String(me)) }, team),
    ],
    { groups: { [team]: [] }, told: ['elsewhere'] },
  ],
  ['a group that its maker ends', letter(MSG_DISBAND_GROUP, 'bo', '', team), { groups: { [team]: [] } }],
  ['a group that another ends', letter(MSG_DISBAND_GROUP, 'cy', '', team), {}],
  [
    'a new name',
    letter(MSG_MODIFY_GROUP_NAME, 'cy', { name: 'Crew' }, team),
    { history: [`${team} 911`], told: ['elsewhere', 'renamed'] },
  ],
  ['a new name by an outsider', letter(MSG_MODIFY_GROUP_NAME, 'di', { name: 'Crew' }, team), {}],

  ['no message', 'no JSON', {}],
  [
    'messages that no page could show',
    () => [
      letter(MSG_SINGLE, 'bo', { type: 10 }),
      letter(MSG_SINGLE, 'bo', 'x').replace('5000', '9e15'),
      letter(MSG_SINGLE, 'bo', 'x').replace('"New"', '{}'),
    ],
    {},
  ],
])('%s', async (_, text, effect) => {
  await deliver([typeof text === 'string' ? text : text()].flat())
  expect(sent.map(({ type }) => type)).toEqual(effect.sent ?? [])
  expect(told).toEqual(effect.told ?? [])
  expect(history()).toEqual(effect.history ?? [])
  expect(friends()).toEqual({ ...people, ...effect.friends })
  const known = { [team]: ['bo', 'cy', 'me'], ...effect.groups }
  const wanted = Object.entries(known).filter(([, ids]) => ids.length > 0)
  expect(groups()).toEqual(
    Object.fromEntries(
      wanted.map(([id, ids]) => [id, ids.map((member) => (member === 'me' ? String(me) : member))]),
    ),
  )
})

test.each([
  [
    'is removed from a group',
    team,
    () => letter(MSG_REMOVE_MEMBER, 'bo', { members: members(String(me)) }, team),
  ],
  ['was in a group that ends', team, () => letter(MSG_DISBAND_GROUP, 'bo', '', team)],
  ['is no longer a friend', 'bo', () => letter(MSG_DEL_FRIEND, 'bo', '')],
])('whoever %s no longer works on a map there', async (_, talkId, text) => {
  fakeService('OMap')
  CoworkSession.setId('Group_Cowork_1_bo')
  CoworkSession.setTalkId('cy')
  await deliver([text()])
  expect(CoworkSession.coworkId).not.toBe('')
  CoworkSession.setTalkId(talkId)
  await FriendListStore.addToGroupList({
    id: team,
    groupName: 'Team',
    masterID: 'bo',
    members: members('bo', String(me)),
  })
  await deliver([text()])
  expect(CoworkSession.coworkId).toBe('')
})

test('letters that come again after a break stand there once, in their order', async () => {
  const texts = Array.from({ length: 1200 }, (_, place) => letter(MSG_SINGLE, 'bo', `${place}`))
  const ids = texts.map((_, place) => `${me} ${place}`)
  await deliver(texts.slice(0, 700), ids.slice(0, 700))
  await deliver(texts.slice(650), ids.slice(650))
  const { bo } = store.getState().chat[String(me)] as Conversations
  expect(
    bo!.history.map(({ msgId, originMsg }) => [msgId, (originMsg as { message: string }).message]),
  ).toEqual(texts.map((_, place) => [place, `${place}`]))
  expect(told.length).toBe(1200)
})

test('a device without room for more words still hears what happens on the map', async () => {
  const kept = vi.spyOn(persistor, 'kept').mockReturnValue(new Promise(() => {}))
  const done: string[] = []
  const { MSG_COWORK, MSG_COWORK_GPS } = MsgConstant
  const place = letter(MSG_COWORK, 'bo', { type: MSG_COWORK_GPS, longitude: 1, latitude: 2 })
  for (const [id, message] of Object.entries({ word: letter(MSG_SINGLE, 'bo', 'x'), place }))
    take({ id: `${me} ${id}`, message, done: () => done.push(id) })
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(done).toEqual(['place'])
  kept.mockRestore()
})

test('only a login of another device takes the account from this one', async () => {
  await deliver([
    JSON.stringify({ type: 999, user: {}, time: 7000, message: '' }),
    letter(MSG_SINGLE, String(me), 'x'),
  ])
  expect(loggedInAt.mock.calls).toEqual([[7000]])
  expect(history()).toEqual([])
})

test('whoever has a group’s conversation open reads there how the group has ended', async () => {
  const onEnd = (reason: string) => told.push(reason)
  setCurChat({ targetId: team, onEnd } as unknown as ChatPage, me)
  await deliver([letter(MSG_DISBAND_GROUP, 'bo', '', team)])
  expect(told).toEqual(['This group was disbanded.'])
})
