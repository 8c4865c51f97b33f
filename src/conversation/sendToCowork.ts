import { CoworkSession } from './CoworkSession'
import { me } from './currentUser'
import { MsgConstant } from './MsgConstant'
import { _sendMessage } from './sendMessage'

export interface CoworkLetter {
  coworkId: string
  message: { type: number; [more: string]: unknown }
  /** Milliseconds since 1970. */
  time: number
  /** The only member that it is for. */
  to?: string
}

/** True once the broker has it. Nobody is told when it can't go out. */
export async function sendLetter({ coworkId, message, time, to }: CoworkLetter): Promise<boolean> {
  const { userId: id, nickname: name } = me()
  const user = { name, id, groupID: to ? id : coworkId, groupName: '' }
  const envelope = { type: MsgConstant.MSG_COWORK, time, user, message }
  return _sendMessage(JSON.stringify(envelope), to ?? coworkId, true)
}

/** What is of use only at this moment. */
export const sendToCowork = (message: CoworkLetter['message']): Promise<boolean> =>
  sendLetter({ coworkId: CoworkSession.coworkId, message, time: Date.now() })
