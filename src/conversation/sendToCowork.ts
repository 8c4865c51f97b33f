import { CoworkSession } from './CoworkSession'
import { me } from './currentUser'
import { MsgConstant } from './MsgConstant'
import { _sendMessage } from './sendMessage'

/** To all members, or to one of them. Nobody is told when it can't go out. */
export async function sendToCowork(
  message: { type: number; [more: string]: unknown },
  to?: string,
): Promise<boolean> {
  const { userId: id, nickname: name } = me()
  const { coworkId } = CoworkSession
  const user = { name, id, groupID: to ? id : coworkId, groupName: '' }
  const envelope = { type: MsgConstant.MSG_COWORK, time: Date.now(), user, message }
  return _sendMessage(JSON.stringify(envelope), to ?? coworkId, true)
}
