import { beforeEach, expect, test, vi } from 'vitest'
import { EventConst, type StoredObject } from '@/bridge/EngineBridge'
import { events } from '@/bridge/events'
import { fakeService } from '@/bridge/fakeService'
import { type Conversations, store } from '@/store'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { Toast } from '@/utils/toast'
import { CoworkSession, getFriend, MsgConstant, showDrawnBefore } from '.'
import { leaveCoworkOf } from './coworkOperations'
import { DrawnObjects } from './DrawnObjects'
import { keptNews } from './keptNews'
import type { CoworkEnvelope } from './MessageEnvelope'
import { sendOwed } from './owedToCowork'
import { sendCurrentLocation } from './ownPosition'

vi.mock('@/platform/storage/keyValueStore', async (original) => {
  const module = await original<typeof import('@/platform/storage/keyValueStore')>()
  return { ...module, browserKeyValueStore: module.memoryKeyValueStore }
})
const ann = { userId: 'ann1', nickname: 'Ann' }
const atWork = vi.hoisted(() => vi.fn())
vi.mock('./currentUser', () => ({ me: atWork, onlineUser: atWork }))

const toast = vi.spyOn(Toast, 'show')
const running = vi.spyOn(MessageQueueAdmin, 'checkBinding').mockResolvedValue(true)
const friend = getFriend()
const cowork = 'Group_Cowork_1_bo22'
/** What the broker was asked, and whether it takes what is sent. */
let line: unknown[][]
let map: unknown[][]
let takes = true
let place = { longitude: 116.39, latitude: 39.9 }
const sent = () =>
  line
    .filter(([what]) => what === 'sendMessage')
    .map(([, text, to]) => ({ ...JSON.parse(String(text)).message, to }))

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'setTimeout', 'clearInterval'] })
  takes = true
  atWork.mockReturnValue(ann)
  fakeService('OMessageService', { declareSession: () => true, exitSession: () => true })
  fakeService('OMap')
  await friend.leaveCowork()
  await sendOwed()
  // No test goes on with the cowork of another one.
  await keptNews('')
  line = fakeService('OMessageService', {
    declareSession: () => true,
    exitSession: () => takes,
    sendMessage: () => takes,
  })
  map = fakeService('OMap', {
    getCurrentLocation: () => place,
    isUserGeometryExist: () => true,
    addUserGeometry: () => true,
    updateUserGeometry: () => false,
    getUserAddGeometry: () => ({ geoID: 5, geoType: 1, geometry: {} }),
    getUserEditGeometry: (_: string, id: number) => 'x'.repeat(id),
  })
})

const from = (id: string, message: CoworkEnvelope['message'], groupID = cowork): CoworkEnvelope => ({
  type: MsgConstant.MSG_COWORK,
  user: { id, name: id.toUpperCase(), groupID },
  time: 1,
  message,
})
const drawn = (owner: string, type: number = MsgConstant.MSG_COWORK_ADD) => ({
  ...{ type, layerPath: 'Wells@Field', layerName: 'Wells@Field', caption: 'Wells' },
  ...{ id: 7, geoUserID: owner, geometry: {}, geoType: 1 },
})
const waiting = () => store.getState().chat.coworkNewMessage

test('an invitation that nobody got leaves no cowork behind, and is in no history', async () => {
  takes = false
  await expect(friend.sendCoworkInvitation('bo22', 'MAP_EDIT', 'Survey')).rejects.toThrow()
  expect([CoworkSession.coworkId, CoworkSession.talkId]).toEqual(['', ''])
  expect(line.map(([what]) => what)).toEqual(['declareSession', 'sendMessage', 'exitSession'])
  expect(store.getState().cowork.invites).toEqual({})

  takes = true
  await friend.sendCoworkInvitation('bo22', 'MAP_EDIT', 'Survey')
  const { coworkId } = CoworkSession
  expect(coworkId).toMatch(/^Group_Cowork_\d+_ann1$/)
  expect(sent()[1]).toEqual({ type: 21, module: 'MAP_EDIT', mapName: 'Survey', coworkId, to: 'bo22' })
  const talk = (store.getState().chat.ann1 as Conversations).bo22
  expect(talk?.history).toHaveLength(1)
  expect(store.getState().cowork.invites.ann1).toMatchObject([
    { coworkId, talkId: 'bo22', mapName: 'Survey' },
  ])
})

test('whoever taps an invitation again while the network is slow joins once', async () => {
  const join = () => friend.joinCowork(cowork, 'bo22')
  expect(await Promise.all([join(), join()])).toEqual([true, true])
  expect(line.map(([what]) => what)).toEqual(['declareSession', 'sendMessage'])
})

test('whoever joins can be reached before the others hear of it; an ended cowork is not joined', async () => {
  const known = vi.spyOn(MessageQueueAdmin, 'getConsumer')
  for (const [consumer, says] of [
    ['this device', 'The cowork has ended'],
    [false, 'Unable to join this cowork now'],
  ] as const) {
    running.mockResolvedValueOnce(false)
    known.mockResolvedValueOnce(consumer)
    expect(await friend.joinCowork(cowork, 'bo22')).toBe(false)
    expect(toast).toHaveBeenLastCalledWith(says)
  }
  expect(line).toEqual([])
  expect(await friend.joinCowork(cowork, 'bo22')).toBe(true)
  expect(line.map(([what]) => what)).toEqual(['declareSession', 'sendMessage'])
  expect(sent()).toEqual([{ type: MsgConstant.MSG_JOIN_COWORK, to: cowork }])
})

test('one that could not be left for want of a network is left with the next connection', async () => {
  await friend.joinCowork(cowork, 'bo22')
  fakeService('OMessageService', { exitSession: () => Promise.reject(new Error('offline')) })
  await friend.leaveCowork()
  expect(CoworkSession.coworkId).toBe('')
  const later = fakeService('OMessageService', { exitSession: () => true })
  await friend._closeCowork()
  await friend._closeCowork()
  expect(later).toEqual([['exitSession', 'ann1', cowork]])
})

test('one that a dead page didn’t leave is left by whoever took part, not by who is at work next', async () => {
  CoworkSession.keepId(cowork)
  atWork.mockReturnValue({ userId: 'dee4', nickname: 'Dee' })
  await friend._closeCowork()
  expect(line).toEqual([])
  atWork.mockReturnValue(ann)
  await friend._closeCowork()
  expect(line).toEqual([['exitSession', 'ann1', cowork]])
})

test('only members show themselves and what they drew; who is not known yet waits', async () => {
  const signs = () => map.filter(([what, , , , id]) => what === 'addLocationCallout' && id === 'cy3')
  await friend.joinCowork(cowork, 'bo22')
  await friend.handleCowork(from('cy3', { type: MsgConstant.MSG_COWORK_GPS, longitude: 1, latitude: 2 }))
  await friend.handleCowork(from('cy3', drawn('cy3')))
  await friend.handleCowork(from('cy3', drawn('bo22')))
  await friend.handleCowork(from('cy3', drawn('cy3'), 'Group_Cowork_2_cy3'))
  await friend.handleCowork(
    from('cy3', { type: MsgConstant.MSG_COWORK_LIST, members: [{ id: 'cy3', name: 'Cy' }] }, 'cy3'),
  )
  expect([waiting(), signs(), map.filter(([what]) => what === 'addUserTrack')]).toEqual([0, [], []])

  const members = [{ id: 'cy3', name: 'Cy' }]
  await friend.handleCowork(from('bo22', { type: MsgConstant.MSG_COWORK_LIST, members }, 'bo22'))
  expect(CoworkSession.members.map(({ name }) => name)).toEqual(['Ann', 'Cy'])
  expect([waiting(), signs()]).toEqual([1, [['addLocationCallout', 1, 2, 'Cy', 'cy3', '']]])
  await CoworkSession.hideUserTrack('cy3')
  await friend.handleCowork(from('cy3', { type: MsgConstant.MSG_COWORK_GPS, longitude: 3, latitude: 2 }))
  expect(map.at(-1)).toEqual(['addUserTrack', 3, 2, 'cy3'])
  expect(signs()).toHaveLength(1)

  // Whoever stands still is seen again, too.
  await CoworkSession.showUserTrack('cy3')
  await CoworkSession.setIsRealTime(false)
  await CoworkSession.setIsRealTime(true)
  expect(signs().slice(1)).toEqual(Array(2).fill(['addLocationCallout', 3, 2, 'Cy', 'cy3', '']))
})

test('what was drawn is taken over, kept or left, and counts as long as it waits', async () => {
  await friend.joinCowork(cowork, 'bo22')
  CoworkSession.addMember({ id: 'bo22', name: 'Bo' })
  await CoworkSession.setIsRealTime(false)
  expect(CoworkSession.hasNews).toBe(false)
  for (const type of [12, 14, 13]) await friend.handleCowork(from('bo22', drawn('bo22', type)))
  expect([waiting(), CoworkSession.hasNews]).toEqual([0, true])
  await CoworkSession.setIsRealTime(true)
  expect(waiting()).toBe(3)
  expect([await CoworkSession.update(0), await CoworkSession.update(1), waiting()]).toEqual([true, false, 2])
  expect(toast).toHaveBeenLastCalledWith('The geometry is not exist, unbale to update')
  expect([await CoworkSession.add(1), await CoworkSession.add(2), waiting()]).toEqual([true, false, 1])
  await CoworkSession.ignore(2)
  await CoworkSession.ignore(2)
  expect([waiting(), CoworkSession.hasNews]).toEqual([0, false])
})

test('news that are settled while their object is being marked leave no mark behind', async () => {
  await friend.joinCowork(cowork, 'bo22')
  CoworkSession.addMember({ id: 'bo22', name: 'Bo' })
  const marks = new Set<unknown>()
  fakeService('OMap', {
    async addMessageCallout(...given: unknown[]) {
      await new Promise((resolve) => setImmediate(resolve))
      marks.add(given.at(-1))
    },
    removeMessageCallout: (id: number) => marks.delete(id),
  })
  for (const id of [7, 8]) await friend.handleCowork(from('bo22', { ...drawn('bo22'), id }))
  await CoworkSession.ignore(0)
  await vi.waitFor(() => expect([...marks]).toEqual([1]))
})

test('what others did before it was over can still be taken over', async () => {
  await friend.joinCowork(cowork, 'bo22')
  await CoworkSession.setIsRealTime(false)
  for (const id of [7, 8, 9]) void friend.handleCowork(from('bo22', { ...drawn('bo22'), id, edited: id }))
  await leaveCoworkOf('bo22')
  await sendOwed()
  expect(line.at(-1)).toEqual(['exitSession', 'ann1', cowork])
  expect([CoworkSession.coworkId, CoworkSession.hasNews, waiting()]).toEqual(['', true, 3])
  expect([await CoworkSession.add(0), waiting()]).toEqual([true, 2])
  // What she does now is later than what he did.
  const fieldInfo = Object.entries({ geoID: 8, userID: 'bo22' }).map(([name, value]) => ({ name, value }))
  const layerInfo = { path: 'Wells@Field', name: 'Wells@Field', caption: 'Wells' }
  const edit = { done: 'edited', layerInfo, fieldInfo, id: 3, geometryType: 1 }
  events.emit(EventConst.USER_GEOMETRY_STORED, edit as unknown as StoredObject)
  await vi.waitFor(() => expect(waiting()).toBe(1))

  // Its map has closed, or its page has ended.
  await friend.leaveCowork()
  expect(waiting()).toBe(0)
  vi.spyOn(MessageQueueAdmin, 'getConsumer').mockResolvedValue('this device')
  for (const isLeft of [true, false]) {
    running.mockResolvedValueOnce(false)
    expect([await friend.joinCowork(cowork, 'bo22'), waiting()]).toEqual([isLeft, isLeft ? 1 : 0])
    if (isLeft) await CoworkSession.ignore(0)
  }
})

test('positions go out with a fix and after five metres in any direction', async () => {
  await friend.joinCowork(cowork, 'bo22')
  const told = async (longitude: number, latitude: number) => {
    const before = sent().length
    place = { longitude, latitude }
    await sendCurrentLocation()
    return sent().length > before
  }
  expect([
    await told(0, 0),
    await told(116.39, 39.9),
    await told(116.39003, 39.9),
    await told(116.39006, 39.9),
    await told(116.39006, 39.90003),
    await told(116.39006, 39.90006),
  ]).toEqual([false, true, false, true, false, true])
  // Whoever comes later sees those who stand still, too.
  const steps = () => map.filter(([what]) => what === 'addUserTrack').length
  const before = steps()
  await friend.handleCowork(from('cy3', { type: MsgConstant.MSG_JOIN_COWORK }))
  expect([await told(116.39006, 39.90006), steps()]).toEqual([true, before])
})

test('what the user draws reaches the others, also after a dead spot', async () => {
  await friend.joinCowork(cowork, 'bo22')
  const layerInfo = { path: 'Wells@Field', name: 'Wells@Field', caption: 'Wells' }
  const fieldInfo = [
    { name: 'geoID', value: 9 },
    { name: 'userID', value: 'bo22' },
  ]
  const stored = { layerInfo, fieldInfo, id: 3, geometryType: 1 }
  takes = false
  // What no letter can hold keeps nothing else back.
  events.emit(EventConst.USER_GEOMETRY_STORED, { ...stored, id: 1_000_000, done: 'edited' } as StoredObject)
  events.emit(EventConst.USER_GEOMETRY_STORED, { ...stored, done: 'added' } as StoredObject)
  events.emit(EventConst.USER_GEOMETRY_STORED, { ...stored, done: 'deleted' } as StoredObject)
  await vi.advanceTimersByTimeAsync(4000)
  takes = true
  await vi.advanceTimersByTimeAsync(4000)
  const news = sent().slice(-2)
  expect(news).toMatchObject([
    { type: 12, id: 5, geoUserID: 'ann1', layerPath: 'Wells@Field', caption: 'Wells', to: cowork },
    { type: 13, id: 9, geoUserID: 'bo22' },
  ])
  expect(toast).toHaveBeenLastCalledWith('This object is too large to be sent to the others.')

  // Whoever leaves meanwhile is not gone before the others have it.
  takes = false
  events.emit(EventConst.USER_GEOMETRY_STORED, { ...stored, done: 'deleted' } as StoredObject)
  await friend.leaveCowork()
  expect(CoworkSession.coworkId).toBe('')
  takes = true
  line.length = 0
  await vi.advanceTimersByTimeAsync(4000)
  expect(line.map(([what]) => what)).toEqual(['sendMessage', 'exitSession'])
  expect(sent()).toMatchObject([{ type: 13, to: cowork }])
})

test('of two who change one object at once the later one holds, however their letters come and their clocks go', async () => {
  await friend.joinCowork(cowork, 'bo22')
  for (const id of ['bo22', 'cy3']) CoworkSession.addMember({ id, name: id })
  const isLater = Date.now() + 3_600_000
  const moved = (id: string, edited?: number) =>
    friend.handleCowork(from(id, { ...drawn('bo22', MsgConstant.MSG_COWORK_UPDATE), edited }))
  const taken = () => map.filter(([what]) => what === 'addUserGeometry').length

  // Bo's clock is an hour ahead. Ann has heard of his change before hers, so hers is the later one.
  await moved('bo22', isLater)
  const fieldInfo = Object.entries({ geoID: 7, userID: 'bo22' }).map(([name, value]) => ({ name, value }))
  const layerInfo = { path: 'Wells@Field', name: 'Wells@Field', caption: 'Wells' }
  const edit = { done: 'edited', layerInfo, fieldInfo, id: 3, geometryType: 1 }
  events.emit(EventConst.USER_GEOMETRY_STORED, edit as unknown as StoredObject)
  await vi.waitFor(() => expect(sent().at(-1)).toMatchObject({ type: 14, id: 7 }))
  expect(sent().at(-1).edited).toBeGreaterThan(isLater)
  expect(waiting()).toBe(0)

  // Cy's was done before both and has come late; another one comes twice.
  await moved('cy3', isLater - 1)
  expect([waiting(), await CoworkSession.add(1), taken()]).toEqual([0, false, 0])
  for (let turn = 0; turn < 2; turn++) await moved('cy3', isLater + 1000)
  expect([waiting(), await CoworkSession.add(2), waiting(), taken()]).toEqual([1, true, 0, 1])
  // A version that says no time has done it just now.
  await moved('bo22')
  expect([waiting(), await CoworkSession.add(3)]).toEqual([1, true])

  // Cy has changed what Bo had deleted: it is back.
  await friend.handleCowork(from('bo22', drawn('bo22', MsgConstant.MSG_COWORK_DELETE)))
  await moved('cy3')
  fakeService('OMap', { removeUserGeometry: () => true, addUserGeometry: () => true })
  expect([await CoworkSession.update(4), await CoworkSession.update(5), waiting()]).toEqual([true, true, 0])
})

test('whoever joins late gets each object once: on the map what is missing there, as news what would change it', async () => {
  await friend.sendCoworkInvitation('bo22', 'MAP_EDIT', 'Survey')
  const own = CoworkSession.coworkId
  const say = (message: CoworkEnvelope['message']) => friend.handleCowork(from('bo22', message, own))
  await say({ type: MsgConstant.MSG_JOIN_COWORK })
  await say({ ...drawn('bo22'), id: 1, edited: 1 })
  await say({ ...drawn('bo22', MsgConstant.MSG_COWORK_UPDATE), id: 1, edited: 2 })
  await say({ ...drawn('bo22'), id: 2, edited: 3 })
  await say({ ...drawn('', MsgConstant.MSG_COWORK_UPDATE), id: 3, edited: 4 })
  await friend.handleCowork(from('cy3', { type: MsgConstant.MSG_JOIN_COWORK }, own))
  const welcome = sent().at(-1)
  expect(welcome).toMatchObject({ type: MsgConstant.MSG_COWORK_LIST, to: 'cy3' })
  expect(welcome.drawn.map(({ message }: CoworkEnvelope) => [message.id, message.type])).toEqual([
    [1, 14],
    [2, 12],
    [3, 14],
  ])

  // The same on the device of somebody who comes.
  await friend.joinCowork(cowork, 'bo22')
  const isThere = (_: string, id: number) => id !== 1
  const done = fakeService('OMap', { isUserGeometryExist: isThere, addUserGeometry: () => true })
  await friend.handleCowork(from('bo22', welcome, 'bo22'))
  await showDrawnBefore()
  // That was for another cowork.
  expect(done).toEqual([])
  welcome.coworkId = cowork
  await friend.handleCowork(from('bo22', welcome, 'bo22'))
  expect(done.filter(([what]) => what === 'addUserGeometry').map(([, , id]) => id)).toEqual([1])
  expect(waiting()).toBe(2)
})

test('whoever began a cowork comes back to those who go on, and only they tell what was drawn meanwhile', async () => {
  await friend.joinCowork(cowork, 'bo22')
  const moved = { ...drawn('ann1', MsgConstant.MSG_COWORK_UPDATE), id: 8 }
  for (const news of [drawn('bo22'), moved]) await friend.handleCowork(from('bo22', news))
  for (const id of ['cy3', 'bo22']) await friend.handleCowork(from(id, { type: MsgConstant.MSG_JOIN_COWORK }))
  await sendOwed()
  const [, welcome] = sent().slice(-2)
  const all = { type: MsgConstant.MSG_COWORK_LIST, drawn: [{ message: { id: 7 } }, { message: { id: 8 } }] }
  expect(sent().slice(-2)).toMatchObject([
    { ...all, to: 'cy3' },
    { ...all, to: 'bo22' },
  ])

  const own = 'Group_Cowork_1_ann1'
  running.mockImplementation(async (id) => id === 'bo22')
  expect(await friend.joinCowork(own, 'cy3')).toBe(false)
  expect(await friend.joinCowork(own, 'bo22')).toBe(true)
  running.mockResolvedValue(true)
  const hasHeard = async (teller: string) => {
    const isAhead = { ...drawn('bo22'), edited: Date.now() + 3_600_000 }
    const told = { ...welcome, coworkId: own, drawn: [from('bo22', isAhead)] }
    await friend.handleCowork(from(teller, told, teller))
    // Also while the map still opens, all that is done here is later.
    return DrawnObjects.moment() > isAhead.edited
  }
  expect([await hasHeard('cy3'), await hasHeard('bo22')]).toEqual([false, true])
})
