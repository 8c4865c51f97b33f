import {
  ChatMessageDispatcher,
  FriendListStore,
  type HistoryEntry,
  MsgConstant,
  type Person,
} from '@/conversation'
import { me } from '@/conversation/currentUser'
import { tell } from '../tell'

/** Lists somebody, unless they are listed already. */
export const acceptFriendAdd = ([id, name]: [id: string, name: string], isFriend: 1 | 2): Promise<void> =>
  FriendListStore.addToFriendList({ id, name, markName: name, info: { isFriend } })

/** Asks somebody to become a friend. Nobody is one before saying yes. */
export async function ask(person: Person): Promise<boolean> {
  const message = `${me().nickname} 请求添加您为好友`
  const isListed = FriendListStore.getFriend(person.id) !== undefined
  // A device that says yes by itself may be quicker than the broker, and only who is listed can say yes.
  await acceptFriendAdd([person.id, person.name], 2)
  const isAsked = await tell(person.id, { type: MsgConstant.MSG_ADD_FRIEND, message })
  if (!isAsked && !isListed) await FriendListStore.delFromFriendList(person.id)
  return isAsked
}

/** Says yes to a friend request. It stays unanswered when that can't be sent. */
export async function accept(request: HistoryEntry): Promise<boolean> {
  const { user } = request.originMsg
  const isSent =
    FriendListStore.isFriend(user.id) ||
    (await tell(user.id, { type: MsgConstant.MSG_ACCEPT_FRIEND, message: '' }))
  if (!isSent) return false
  if (FriendListStore.getFriend(user.id)) await FriendListStore.modifyIsFriend(user.id, 1)
  else await acceptFriendAdd([user.id, user.name], 1)
  ChatMessageDispatcher.editMessage({
    userId: me().userId,
    talkId: user.groupID,
    msgId: request.msgId,
    type: request.type,
    editItem: { originMsg: { ...request.originMsg, consumed: true } },
  })
  return true
}
