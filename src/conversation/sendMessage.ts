import { OMessageService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { FriendListStore } from './FriendListStore'
import { MsgConstant } from './MsgConstant'
import { messageService } from './messageService'
import { PushNotifications } from './PushNotifications'
import { encoded } from './wire'

const groupTypes: readonly number[] = [
  MsgConstant.MSG_GROUP,
  MsgConstant.MSG_MODIFY_GROUP_NAME,
  MsgConstant.MSG_CREATE_GROUP,
  MsgConstant.MSG_REMOVE_MEMBER,
  MsgConstant.MSG_DISBAND_GROUP,
]

/** Whoever sends one of these expects letters. Nobody gets any without having made a friend. */
const answered: readonly number[] = [
  MsgConstant.MSG_SINGLE,
  MsgConstant.MSG_GROUP,
  MsgConstant.MSG_ADD_FRIEND,
  MsgConstant.MSG_ACCEPT_FRIEND,
]

export const isGroupMsg = ({ type }: { type: number }): boolean => groupTypes.includes(type)

/**
 * Sends an envelope, given as JSON text with its content readable. True once the broker keeps it for everybody. What may have
 * arrived before is sent again under the same `letterId`.
 */
export async function _sendMessage(
  text: string,
  talkId: string,
  isSilent = false,
  callback?: (isSent: boolean) => void,
  letterId?: string,
): Promise<boolean> {
  const isSent = await send(text, talkId, letterId).catch((error) => {
    console.warn(`A message can't be sent: ${error}`)
    return false
  })
  if (!isSent && !isSilent) Toast.show(words().Friends.MSG_SERVICE_FAILED)
  callback?.(isSent)
  return isSent
}

async function send(text: string, talkId: string, letterId?: string): Promise<boolean> {
  const envelope = JSON.parse(text)
  if (answered.includes(envelope.type)) PushNotifications.askOnce()
  // A cowork keeps what it owes, and has looked for a way before; the rest is of use only now.
  if (envelope.type !== MsgConstant.MSG_COWORK) await messageService.reach()
  if (isGroupMsg(envelope)) {
    // Members who were added since are bound before the message goes out.
    const members = FriendListStore.readGroupMemberList(talkId)
    const areBound = await OMessageService.declareSession(members, talkId)
    if (!areBound && envelope.type === MsgConstant.MSG_CREATE_GROUP) return false
  }
  const isSent = (await OMessageService.sendMessage(encoded(envelope), talkId, letterId)) === true
  if (isSent) void tell(text, envelope.type, talkId)
  return isSent
}

/** Those who have the application closed hear of it, too. The letter waits for them either way. */
async function tell(text: string, type: number, talkId: string): Promise<void> {
  try {
    if (type === MsgConstant.MSG_SINGLE) await PushNotifications.push(text, [talkId])
    if (type === MsgConstant.MSG_GROUP)
      await PushNotifications.push(
        text,
        FriendListStore.readGroupMemberList(talkId).map(({ id }) => id),
      )
  } catch (error) {
    console.warn(`Nobody is told of a message while away: ${error}`)
  }
}
