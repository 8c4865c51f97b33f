/*
 * Runs sending, friendship and groups against a faked message service and a file store in memory.
 * The switch `isConnected` decides whether the service takes a message, and `sent`, `letterIds`
 * and `uploads` record what reached it. Each test gets a new account with the same friends and
 * groups, so that conversations don't mix, while the files stay for the whole run.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { FriendListStore, getFriend, MsgConstant } from '@/conversation'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { setUsers, store } from '@/store'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { Toast } from '@/utils/toast'
import { accept, ask } from './adding/friendship'
import { sendAgain, sendArchive, sendText, stateOf } from './chat/outbox'
import { ownCopy } from './chat/ownCopy'
import { disbandGroup, endFriendship, leaveGroup } from './manage/leaving'

// Reading gives nothing and replacing does nothing, so the friends here are those that beforeEach
// adds.
vi.mock('@/conversation/onlineFriendList', () => ({
  onlineFriendList: { read: async () => undefined, replace: async () => {} },
}))

/**
 * vi.mock is moved above the imports, so the function its factory uses has to be hoisted as well.
 */
const importSentMap = vi.hoisted(() => vi.fn())
vi.mock('./received/importReceived', () => ({ importSentMap }))

const device = new DeviceFiles(memoryStore(1_000_000))
let isConnected = true
let sent: { to: string; type: number }[] = []
/** Of all letters that were tried. */
let letterIds: (string | undefined)[] = []
/**
 * Not set back between tests: the check for one upload below relies on no earlier test having sent
 * a file.
 */
let uploads = 0
let me = 100
/**
 * A function, because `me` changes before each test.
 */
const own = () => `Group_1000_${me}`
const others = 'Group_2000_bo'

beforeAll(() => {
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  fakeService('OMessageService', {
    declareSession: () => isConnected,
    exitSession: () => isConnected,
    // Succeeds even while `isConnected` is false. So a file can be uploaded although the message
    // about it fails, which is the case that sending again has to handle.
    sendFileWithThirdServer() {
      uploads++
      return { queueName: 'q7' }
    },
    sendMessage(text: string, to: string, letterId?: string) {
      // Noted before the connection counts, so failed tries are in the list too, unlike in `sent`.
      letterIds.push(letterId)
      if (isConnected) sent.push({ to, type: JSON.parse(text).type })
      return isConnected
    },
  })
})

/** A new account each time, with Bo as a friend, Cy who has ended it, a group of its own and one of Bo's. */
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const userId = String(++me)
  const user = { userType: 'common_user', userName: userId, userId, nickname: 'Ann' }
  // The account has to be the current one before its friend list is set up and filled.
  await store.dispatch(setUsers([user]))
  await FriendListStore.initFriendList(user)
  const person = (id: string) => ({ id, name: id })
  // 1 is a friend, 0 one who has ended it; the outbox refuses to send to the latter.
  const friend = (id: string, isFriend: 0 | 1) => ({ ...person(id), markName: id, info: { isFriend } })
  await FriendListStore.addToFriendList(friend('bo', 1))
  await FriendListStore.addToFriendList(friend('cy', 0))
  const members = [person(userId), person('bo')]
  await FriendListStore.addToGroupList({ id: own(), groupName: 'Own', masterID: userId, members })
  await FriendListStore.addToGroupList({ id: others, groupName: 'Bo’s', masterID: 'bo', members })
  isConnected = true
  sent = []
  letterIds = []
})

/**
 * Ids count from 0 in each conversation, so the default is the first message.
 */
const said = (talkId: string, msgId = 0) => getFriend().getMsgByMsgId(talkId, msgId)!

test('what was written in a dead spot stays in the conversation, and goes out when it is sent again', async () => {
  isConnected = false
  // Not awaited yet: the outbox stores the message before it first waits, so it can be read at
  // once as 'sending'.
  const sending = sendText('bo', 'The bridge is closed')
  expect(said('bo').originMsg.message).toBe('The bridge is closed')
  expect(stateOf('bo', said('bo'))).toBe('sending')
  expect(await sending).toBe(false)
  expect(stateOf('bo', said('bo'))).toBe('failed')

  isConnected = true
  expect(await sendAgain('bo', said('bo'))).toBe(true)
  expect(stateOf('bo', said('bo'))).toBeUndefined()
  // The next free id is still 1, as sending again changes message 0 instead of adding another.
  expect(getFriend().getMsgId('bo')).toBe(1)
  expect(sent).toEqual([{ to: 'bo', type: MsgConstant.MSG_SINGLE }])
})

test('what is sent again goes out under its old id, its file needn’t go again, and nothing goes without its data', async () => {
  // The content matters: fileContent takes a size of 0 for no file at all, and the upload would be
  // left out.
  await device.write('/Survey.zip', 'a map')
  const file = () => sendArchive('bo', MsgConstant.MSG_MAP, '/Survey.zip', 'Survey')
  // The index from entries() is also the message id: the text becomes 0, the archive 1. Each goes
  // out once in vain and once with success, which makes four letter ids.
  for (const [msgId, send] of [() => sendText('bo', 'Hello'), file].entries()) {
    isConnected = false
    await send()
    isConnected = true
    await sendAgain('bo', said('bo', msgId))
  }
  const [text, textAgain, map, mapAgain] = letterIds
  expect([textAgain, mapAgain]).toEqual([text, map])
  // Three different values prove that text and map have ids of their own and that neither is
  // undefined.
  expect(new Set([text, map, undefined]).size).toBe(3)
  expect(uploads).toBe(1)
  // The `former` promise gives false, so the layer isn't tried and the count of letters stays at
  // 4.
  const layer = sendArchive('bo', MsgConstant.MSG_LAYER, '/Roads.zip', 'Roads', {}, Promise.resolve(false))
  expect([await layer, letterIds.length]).toEqual([false, 4])
})

test('whoever writes is asked in the tap itself whether an answer may be announced', () => {
  const requestPermission = vi.fn()
  vi.stubGlobal('Notification', { permission: 'default', requestPermission })
  vi.stubGlobal('navigator', { userActivation: { isActive: true } })
  void sendText('bo', 'Are you there?')
  // Taken back right after the call, without an await. Just the code that runs synchronously
  // within sendText can have seen these globals, and a browser counts that as part of the tap.
  vi.unstubAllGlobals()
  expect(requestPermission).toHaveBeenCalledOnce()
})

test('a message that was on its way when the device died can be sent again', async () => {
  await sendText('bo', 'Hello')
  // The message has long gone out, so the outbox no longer lists it as under way. An entry that
  // still says 'sending' then looks as it would after a restart.
  expect(stateOf('bo', { ...said('bo'), outgoing: 'sending' })).toBe('failed')
})

test('whoever accepts an invitation gets the map that was sent before it, and reads what to do without one', async () => {
  const said = vi.spyOn(Toast, 'show').mockReturnValue()
  // Follows the account of this test, and is where the import below puts its map.
  const maps = `/Quorvi/User/${me}/Data/Map`
  await device.createFolder(maps)
  const invitation = { mapName: 'Survey', coworkId: 'Group_Cowork_1_bo', talkId: 'bo' }
  const isRunning = vi.spyOn(MessageQueueAdmin, 'checkBinding').mockResolvedValue(true)
  expect(await ownCopy(invitation)).toBeUndefined()
  expect(said.mock.lastCall?.[0]).toContain("Didn't find this map")

  // One byte is enough to count as a file; an empty archive would not be found among the messages.
  await device.write('/Survey.zip', new Uint8Array([1]))
  await sendArchive('bo', MsgConstant.MSG_MAP, '/Survey.zip', 'Survey')
  // Writes the map as a real import would, because ownCopy looks for the path again after it.
  importSentMap.mockImplementation(async () => {
    await device.write(`${maps}/Survey.xml`, new Uint8Array())
    return true
  })
  // Answers false a single time: the first call finds the cowork over and leaves the archive
  // alone, the second gets true again and takes it in.
  isRunning.mockResolvedValueOnce(false)
  expect(await ownCopy(invitation)).toBeUndefined()
  expect(await ownCopy(invitation)).toBe(`${maps}/Survey.xml`)
})

test('who has ended the friendship gets no more messages, and the writer is told', async () => {
  expect(await sendText('cy', 'Hello?')).toBe(false)
  // The text itself is message 0; the notice of the refusal is stored after it as 1.
  expect(said('cy', 1).type).toBe(MsgConstant.MSG_REJECT)
  expect(sent).toEqual([])
})

// The table is built before any account exists, so the steps and lookups are functions that run
// within the test.
test.each([
  ['a friend is deleted', () => endFriendship('bo'), () => FriendListStore.getFriend('bo')],
  ['a group is left', () => leaveGroup(others), () => FriendListStore.getGroup(others)],
  ['a group is disbanded', () => disbandGroup(own()), () => FriendListStore.getGroup(own())],
])('%s only once the others could be told', async (_, end, entry) => {
  isConnected = false
  expect(await end()).toBe(false)
  expect(entry()).toBeDefined()
  isConnected = true
  expect(await end()).toBe(true)
  expect(entry()).toBeUndefined()
})

test('nobody is a friend before saying yes, or before the request went out', async () => {
  const di = { id: 'di', name: 'Di' }
  isConnected = false
  await ask(di)
  expect(FriendListStore.getIsFriend('di')).toBeUndefined()
  isConnected = true
  await ask(di)
  // 2 stands between the two: the request has gone out, but there is no yes yet, which would make
  // it 1.
  expect(FriendListStore.getIsFriend('di')).toBe(2)
})

test('a request that is accepted makes friends, also of somebody who had ended it; else it stays open', async () => {
  const user = { id: 'cy', name: 'cy', groupID: 'cy' }
  const request = { type: MsgConstant.MSG_ADD_FRIEND, user, time: 0, message: '', consumed: false }
  getFriend().storeMessage(request, 'cy', 0)
  // The request is stored for 'cy' but read back under the talk id 1, where requests are gathered.
  // It is read anew each time to see whether `consumed` has changed.
  const kept = () => getFriend().getMsgByMsgId(1, 0)!
  isConnected = false
  expect(await accept(kept())).toBe(false)
  expect(kept().originMsg.consumed).toBe(false)
  isConnected = true
  expect(await accept(kept())).toBe(true)
  expect(kept().originMsg.consumed).toBe(true)
  expect(FriendListStore.isFriend('cy')).toBe(true)
})
