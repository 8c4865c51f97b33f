/*
 * Drives the conversation of one account through `getFriend()`, with the message service replaced
 * by mocks, and checks what leaves the device, what the store and the friend list keep, and which
 * text is shown. Before each test the account with userId 1 is put to work and its friend list is
 * set up. The answers of `service` steer the sending: true is a letter taken, false one refused, a
 * rejection a lost connection. Groups and files are tried on the failing way as well, since their
 * records must match what the others could hear.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type Conversations, setUsers, store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FriendListStore } from './FriendListStore'
import { getFriend } from './friend'
import { recordOf } from './histories'
import { saidBy } from './loadMsg'
import type { MessageEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import type { FileEnvelope } from './transfers'

/**
 * `vi.mock` is lifted above the imports and the other constants, so what its factory uses must be
 * hoisted, too. The two ways of a file answer different queue names, q7 and mq, which later tells
 * which way was taken.
 */
const service = vi.hoisted(() => ({
  declareSession: vi.fn(async (): Promise<unknown> => true),
  exitSession: vi.fn(async () => true),
  sendMessage: vi.fn(async (_text: string, _to: string) => true),
  sendFileWithThirdServer: vi.fn(async () => ({ queueName: 'q7' })),
  sendFileWithMQ: vi.fn(async () => ({ queueName: 'mq' })),
  receiveFileWithMQ: vi.fn(async () => true),
}))
vi.mock('@/bridge/EngineBridge', async (original) => ({
  ...(await original<object>()),
  OMessageService: service,
}))
// Neither the disk nor the online copy has a list to give, so what the tests find in it is what
// they have put there.
vi.mock('@/platform/files/files', () => ({ files: { exists: async () => false, write: async () => {} } }))
vi.mock('./onlineFriendList', () => ({
  onlineFriendList: { read: async () => undefined, replace: async () => {} },
}))

const toast = vi.spyOn(Toast, 'show').mockReturnValue()
const opened = vi.spyOn(NavigationService, 'navigate').mockReturnValue()
/**
 * Parses only the outer JSON, so an encoded text stays encoded here. The calls are cleared before
 * each test, so the first entry is that test's first letter.
 */
const sent = () => service.sendMessage.mock.calls.map(([text, to]) => ({ ...JSON.parse(text), to }))
const friend = getFriend()
const people = ['bo', 'cy', 'di', 'ed'].map((id) => ({ id, name: id }))

beforeEach(async () => {
  // Forgets the calls but keeps the answers: one set with `mockResolvedValue` stays until it is
  // set again.
  vi.clearAllMocks()
  vi.spyOn(console, 'warn').mockReturnValue()
  const user = { userType: 'common_user', userName: 'ann', userId: '1', nickname: 'Ann' }
  await store.dispatch(setUsers([user]))
  await FriendListStore.initFriendList(user)
})

test('a text travels encoded, and is told as sent only when the broker has it', async () => {
  const text = JSON.stringify({ type: MsgConstant.MSG_SINGLE, message: 'Grüße 你好' })
  expect(await friend._sendMessage(text, '2')).toBe(true)
  expect(sent()).toEqual([{ type: 1, message: 'R3LDvMOfZSDkvaDlpb0=', to: '2' }])
  service.sendMessage.mockResolvedValueOnce(false)
  expect(await friend._sendMessage(text, '2', true)).toBe(false)
  service.sendMessage.mockRejectedValueOnce(new Error('no connection'))
  // The rejection is only lined up yet. So far one letter was taken and one was refused with
  // `true` as third argument, and neither may show a toast.
  expect(toast).not.toHaveBeenCalled()
  expect(await friend._sendMessage(text, '2')).toBe(false)
  expect(toast).toHaveBeenCalledWith('Failed to connect to message service')
})

test('a group is made, grows and shrinks only when the others hear of it', async () => {
  await friend.createGroupTalk(people)
  const [group] = FriendListStore.getFriendList()!.groupInfo
  const { id } = group!
  expect(id).toMatch(/^Group_\d+000_1$/)
  // The name takes the first four members, the maker included; ed is in the group but not in its
  // name.
  expect(group).toMatchObject({ groupName: 'Ann、bo、cy、di', masterID: '1' })
  expect(service.declareSession).toHaveBeenCalledWith([{ id: '1', name: 'Ann' }, ...people], id)
  expect(sent()).toMatchObject([
    { type: 912, to: id, message: { newMembers: people }, user: { groupID: id } },
  ])
  expect(opened).toHaveBeenCalledWith('Chat', { targetId: id })

  // Lasts for all three attempts below. Adding enters flo and takes flo out again, removing
  // doesn't touch the list before the letter is taken, and a group that nobody could be told of is
  // deleted.
  service.sendMessage.mockResolvedValue(false)
  const before = FriendListStore.readGroupMemberList(id)
  await friend.addGroupMember(id, [{ id: 'flo', name: 'flo' }])
  await friend.removeGroupMember(id, people.slice(0, 1))
  expect(FriendListStore.readGroupMemberList(id)).toEqual(before)
  // The id carries whole seconds only. A second group within the same second could get the id of
  // the first, and taking it back would then delete the first one as well.
  vi.setSystemTime(Date.now() + 5000)
  await friend.createGroupTalk(people)
  expect(FriendListStore.getFriendList()!.groupInfo).toHaveLength(1)

  service.sendMessage.mockResolvedValue(true)
  await friend.removeGroupMember(id, people.slice(0, 1))
  expect(FriendListStore.isInGroup(id, 'bo')).toBe(false)
  expect(service.exitSession).toHaveBeenCalledWith('bo', id)
})

test('a file is told as sent when the others know where it lies', async () => {
  const record = { fileName: 'Pier.zip', fileSize: 5, filePath: '', progress: 0 }
  const user = { id: '1', name: 'Ann', groupID: '1' }
  const message = { type: MsgConstant.MSG_MAP, message: record }
  const envelope: FileEnvelope = { type: MsgConstant.MSG_SINGLE, user, time: 1000, message }
  const msgId = friend.getMsgId('bo')
  friend.storeMessage(envelope, 'bo', msgId)
  const told: boolean[] = []
  const send = () => friend.sendFile(envelope, '/Quorvi/Pier.zip', 'bo', msgId, (is) => told.push(is))
  await send()
  service.sendMessage.mockResolvedValueOnce(false)
  await send()
  service.sendFileWithThirdServer.mockRejectedValueOnce(new Error('no network'))
  await send()
  // In turn: upload and letter taken, letter refused after a good upload, upload failed. Only the
  // first lets the others know where the file lies.
  expect(told).toEqual([true, false, false])
  friend.onReceiveProgress({ talkId: 'bo', msgId, percentage: 40 })
  // The account changes from 1 to 7 in the middle of the upload. The progress of 60 and the queue
  // q8 must still reach the message of account 1, which is why the chat is read by that number
  // below.
  service.sendFileWithThirdServer.mockImplementationOnce(async () => {
    // Somebody else is at work when a step is told.
    await store.dispatch(setUsers([{ userType: 'common_user', userName: 'flo', userId: '7' }]))
    friend.onReceiveProgress({ talkId: 'bo', msgId, percentage: 60 })
    return { queueName: 'q8' }
  })
  await send()
  expect(sent()[0].message.message.queueName).toBe('q7')
  const { bo } = store.getState().chat['1'] as Conversations
  expect(bo!.history[0]!.originMsg).toMatchObject({ message: { message: { queueName: 'q8', progress: 60 } } })
})

test('a file may take the way of the letters, and its message is found by its number', async () => {
  const record = { fileName: 'Pier.zip', fileSize: 5, filePath: '', progress: 0 }
  const message = { type: MsgConstant.MSG_FILE, message: record }
  const user = { id: '1', name: 'Ann', groupID: '1' }
  const envelope: FileEnvelope = { type: MsgConstant.MSG_SINGLE, user, time: 1000, message }
  const msgId = friend.getMsgId('cy')
  friend.storeMessage(envelope, 'cy', msgId)
  expect(await friend._sendFile(envelope, '/Quorvi/Pier.zip', 'Pier.zip', 'cy', msgId)).toBe(true)
  expect(sent()[0].message.message.queueName).toBe('mq')

  const folder = '/Quorvi/Received'
  expect(await friend._receiveFile('Pier.zip', 'mq', folder, 'cy', msgId)).toBe(true)
  expect(service.receiveFileWithMQ).toHaveBeenCalledWith(
    'Pier.zip',
    'mq',
    expect.stringContaining(folder),
    'cy',
    msgId,
  )
  const shown = friend.loadMsgByMsgId('cy', msgId)
  expect(shown).toMatchObject({ text: 'Pier.zip', originMsg: { message: { message: { queueName: 'mq' } } } })
  expect(shown?.originMsg).toMatchObject({ message: { message: { filePath: `${folder}/Pier.zip` } } })
  expect(friend.loadMsgByMsgId('cy', msgId + 1)).toBeUndefined()
})

test.each([
  [MsgConstant.MSG_SINGLE, { type: MsgConstant.MSG_LOCATION, message: { message: 'Pier' } }, 'Pier'],
  [MsgConstant.MSG_SINGLE, { type: MsgConstant.MSG_INVITE_COWORK }, 'bo invites you to join the cowork'],
  [
    MsgConstant.MSG_CREATE_GROUP,
    { newMembers: [...people, ...people] },
    'bo have added bo cy di ed bo cy di ... into group',
  ],
  [MsgConstant.MSG_REMOVE_MEMBER, { members: people.slice(0, 1) }, 'bo leaved this group'],
  [MsgConstant.MSG_REMOVE_MEMBER, { members: people.slice(1, 2) }, 'bo have removed cy out of group'],
])('reads a message of type %i', (type, message, text) => {
  // The sender is bo in each case, which decides between the last two: bo among the removed
  // members has left, while cy was removed by bo. Of the eight names of new members, six are shown
  // before the dots.
  const originMsg = { type, message, time: 0, user: { id: 'bo', name: 'bo', groupID: 'bo' } }
  expect(friend.loadMsg({ originMsg, text: '' }).text).toBe(text)
})

test.each([
  ['a text', MsgConstant.MSG_GROUP, 'Hello', 'bo: Hello'],
  ['a notice', MsgConstant.MSG_MODIFY_GROUP_NAME, { name: 'Crew' }, 'bo changed the group name to Crew'],
  [
    'an invitation',
    MsgConstant.MSG_SINGLE,
    { type: MsgConstant.MSG_INVITE_COWORK },
    'bo invites you to join the cowork',
  ],
])('%s is heard with its sender named once', (_, type, message, said) => {
  const envelope = {
    type,
    message,
    time: 0,
    user: { id: 'bo', name: 'bo', groupID: 'bo' },
  } as MessageEnvelope
  expect(saidBy({ ...recordOf(envelope), originMsg: envelope, msgId: 0 })).toBe(said)
})
