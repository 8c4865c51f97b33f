import { OMessageService } from '@/bridge/EngineBridge'
import { ChatMessageDispatcher, FriendListStore, MsgConstant } from '@/conversation'
import { me } from '@/conversation/currentUser'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { endCowork } from '../chat/endCowork'
import { tell } from '../tell'

/**
 * Each of these tells the others first. When that fails all stays as it is, so that it can be tried again: else they would
 * keep writing to somebody who has gone. What these people do on a map together ends with it.
 */

export async function endFriendship(id: string): Promise<boolean> {
  const isTold =
    !FriendListStore.isFriend(id) || (await tell(id, { type: MsgConstant.MSG_DEL_FRIEND, message: '' }))
  if (!isTold) return false
  await closePages()
  ChatMessageDispatcher.delMessage({ userId: me().userId, talkId: id })
  await FriendListStore.delFromFriendList(id)
  return true
}

export function leaveGroup(groupId: string): Promise<boolean> {
  const { userId: id, nickname: name } = me()
  const letter = { type: MsgConstant.MSG_REMOVE_MEMBER, message: { members: [{ id, name }] } }
  return endGroup(groupId, letter, [id])
}

export function disbandGroup(groupId: string): Promise<boolean> {
  const members = FriendListStore.readGroupMemberList(groupId).map(({ id }) => id)
  return endGroup(groupId, { type: MsgConstant.MSG_DISBAND_GROUP, message: '' }, members)
}

async function endGroup(
  groupId: string,
  letter: Parameters<typeof tell>[1],
  leaving: readonly string[],
): Promise<boolean> {
  if (!(await tell(groupId, letter))) return false
  await closePages()
  for (const id of leaving)
    await OMessageService.exitSession!(id, groupId).catch((error) =>
      console.warn(`${id} may still hear: ${error}`),
    )
  ChatMessageDispatcher.delMessage({ userId: me().userId, talkId: groupId })
  await FriendListStore.delFromGroupList(groupId)
  return true
}

/** The conversation's pages go, and with them the map that is open beside it. */
async function closePages(): Promise<void> {
  if (GLOBAL.coworkMode) await endCowork()
  NavigationService.popToTop()
}
