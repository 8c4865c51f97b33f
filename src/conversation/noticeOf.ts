/*
 * Makes a title and one line of text from a single or group message, and undefined from anything
 * else.
 */
import type { ChatContent, MessageEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

export interface Notice {
  title: string
  text: string
}

/** What the device shows of a letter outside the application: texts and places, in one line. */
export function noticeOf({ type, user, message }: MessageEnvelope): Notice | undefined {
  // Has to come first: only after it can the message be taken for chat content below.
  if (type !== MsgConstant.MSG_SINGLE && type !== MsgConstant.MSG_GROUP) return undefined
  const text = words(message as ChatContent)?.replace(/[\r\n]/g, '')
  // Catches content without words as well as a text that was nothing but line breaks.
  if (!text) return undefined
  return type === MsgConstant.MSG_GROUP
    ? { title: user.groupName ?? '', text: `${user.name}: ${text}` }
    : { title: user.name, text }
}

function words(content: ChatContent): string | undefined {
  if (typeof content === 'string') return content
  return content.type === MsgConstant.MSG_LOCATION ? content.message.message : undefined
}
