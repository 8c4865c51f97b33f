import { OMessageService } from '@/bridge/EngineBridge'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { me } from './currentUser'
import { FriendListStore } from './FriendListStore'
import { newGroupId, wholeSecond } from './ids'
import type { MessageEnvelope, Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { _sendMessage } from './sendMessage'

type Change = Pick<
  Extract<
    MessageEnvelope,
    { type: typeof MsgConstant.MSG_CREATE_GROUP | typeof MsgConstant.MSG_REMOVE_MEMBER }
  >,
  'type' | 'message'
>

/** Tells a group, in the name of the user, what has changed. */
function tell(groupID: string, change: Change): Promise<boolean> {
  const { userId: id, nickname: name } = me()
  const groupName = FriendListStore.getGroup(groupID)?.groupName ?? ''
  const envelope = { ...change, user: { name, id, groupID, groupName }, time: wholeSecond() }
  return _sendMessage(JSON.stringify(envelope), groupID)
}

/** Makes a group of the user and these friends, and opens its chat. False: nobody could be told, so there is none. */
export async function createGroupTalk(friends: readonly Person[]): Promise<boolean> {
  const { userId, nickname } = me()
  const maker = { id: userId, name: nickname }
  const members = [maker, ...friends.map(({ id, name }) => ({ id, name }))]
  const id = newGroupId(userId)
  const groupName = members
    .slice(0, 4)
    .map(({ name }) => name)
    .join('、')
  await FriendListStore.addToGroupList({ id, members, groupName, masterID: userId })
  const message = { oldMembers: [maker], newMembers: members.slice(1) }
  const isMade = await tell(id, { type: MsgConstant.MSG_CREATE_GROUP, message })
  if (isMade) NavigationService.navigate('Chat', { targetId: id })
  else await FriendListStore.delFromGroupList(id)
  return isMade
}

/** False: nobody could be told, so the group is as it was. */
export async function addGroupMember(groupId: string, newMembers: Person[]): Promise<boolean> {
  const oldMembers = FriendListStore.readGroupMemberList(groupId)
  await FriendListStore.addGroupMember(groupId, newMembers)
  const message = { oldMembers, newMembers }
  const isAdded = await tell(groupId, { type: MsgConstant.MSG_CREATE_GROUP, message })
  if (!isAdded) await FriendListStore.removeGroupMember(groupId, newMembers)
  return isAdded
}

/** They hear of it, and then nothing more. False: nobody could be told, so they stay. */
export async function removeGroupMember(groupId: string, members: Person[]): Promise<boolean> {
  if (!(await tell(groupId, { type: MsgConstant.MSG_REMOVE_MEMBER, message: { members } }))) return false
  await FriendListStore.removeGroupMember(groupId, members)
  for (const { id } of members)
    OMessageService.exitSession(id, groupId).catch((error) => console.warn(`${id} may still hear: ${error}`))
  return true
}

/**
 * A service that has gone back to an older copy of its data doesn't know the youngest groups, and takes no letters for them.
 * It hears of a group again only from who has made it.
 */
export async function bringBackGroups(userId: string): Promise<void> {
  const own = FriendListStore.getFriendList()?.groupInfo.filter(({ masterID }) => masterID === userId) ?? []
  const known = own.length > 0 && (await MessageQueueAdmin.sessionsOf(userId))
  if (!known) return
  for (const { id, members } of own)
    if (!known.includes(id)) await OMessageService.declareSession([...members], id)
}
