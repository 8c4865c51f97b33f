import { FriendListStore, getFriend, isGroupId, type MessageEnvelope, wholeSecond } from '@/conversation'
import { me } from '@/conversation/currentUser'

type Letter = MessageEnvelope extends infer Any
  ? Any extends { type: number; message: unknown }
    ? Pick<Any, 'type' | 'message'>
    : never
  : never

/** Sends a word of the user to somebody, or to a group. True once it went out; else the user has been told. */
export function tell(
  target: string,
  letter: Letter,
  groupName = FriendListStore.getGroup(target)?.groupName ?? '',
): Promise<boolean> {
  const { userId: id, nickname: name } = me()
  const user = { name, id, groupID: isGroupId(target) ? target : id, groupName }
  return getFriend()._sendMessage(JSON.stringify({ ...letter, user, time: wholeSecond() }), target)
}
