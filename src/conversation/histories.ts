import { type Conversations, type StoredMessage, store } from '@/store'
import { ChatMessageDispatcher, type StoredRecord } from './ChatMessageDispatcher'
import { me } from './currentUser'
import { FriendListStore } from './FriendListStore'
import { isGroupId } from './ids'
import type { MessageEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

/** A message as the history keeps it. */
export interface HistoryEntry extends StoredMessage {
  originMsg: MessageEnvelope
}

type TalkId = string | number

function historyOf(talkId: TalkId, userId = me().userId): readonly HistoryEntry[] {
  const conversations = store.getState().chat[userId] as Conversations | undefined
  return (conversations?.[talkId]?.history ?? []) as HistoryEntry[]
}

/** The id that the next message of a conversation gets. Nothing may be awaited between asking and storing. */
export const getMsgId = (talkId: TalkId): number => historyOf(talkId).length

export const getMsgByMsgId = (talkId: TalkId, msgId: number, userId?: string): HistoryEntry | undefined =>
  historyOf(talkId, userId)[msgId]

/** Puts a message at the end of a conversation. Friend requests have one of their own. */
export function storeMessage(envelope: MessageEnvelope, talkId: TalkId, msgId: number): StoredRecord {
  const record: StoredRecord = { ...recordOf(envelope), userId: me().userId, talkId, msgId }
  ChatMessageDispatcher.pushMessage(record)
  return record
}

export function recordOf(
  envelope: MessageEnvelope,
): Pick<StoredMessage, 'type' | 'originMsg' | 'text' | 'unReadMsg' | 'system'> {
  return {
    type: contentType(envelope),
    originMsg: envelope,
    text: '',
    unReadMsg: envelope.unReadMsg ?? false,
    system: envelope.type >= 10,
  }
}

function contentType({ type, message }: MessageEnvelope): number {
  if (type !== MsgConstant.MSG_SINGLE && type !== MsgConstant.MSG_GROUP) return type
  return typeof message === 'string' ? MsgConstant.MSG_TEXT : message.type
}

/** A conversation as a chat page shows it. */
export interface TargetUser {
  id: string
  message: readonly HistoryEntry[]
  /** Empty when neither the friend nor the group is listed. */
  title: string
}

export function getTargetUser(talkId: string): TargetUser {
  const title = isGroupId(talkId)
    ? FriendListStore.getGroup(talkId)?.groupName
    : FriendListStore.getFriend(talkId)?.markName
  return { id: talkId, message: historyOf(talkId), title: title ?? '' }
}
