/*
 * Turns stored messages into the text a user reads, in the language in use at the time of the
 * call. The envelope kept in `originMsg` is the source: `textOf` picks a sentence by the
 * envelope's type and leaves single and group messages to `contentText`, which picks again by the
 * content's own type. Types that neither of them knows end as an empty text.
 */
import { type LanguagePack, words } from '@/language'
import { onlineUser } from './currentUser'
import { getMsgByMsgId, type HistoryEntry } from './histories'
import type { ChatContent, MessageEnvelope, Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

type Words = LanguagePack['Friends']

/**
 * Holds keys of the language pack, not sentences, so that the wording is looked up anew at each
 * call.
 */
const contentTexts = {
  [MsgConstant.MSG_PICTURE]: 'SYS_MSG_PIC',
  [MsgConstant.MSG_MAP]: 'SYS_MSG_MAP',
  [MsgConstant.MSG_LAYER]: 'SYS_MSG_LAYER',
  [MsgConstant.MSG_DATASET]: 'SYS_MSG_DATASET',
} as const

/** A stored message with the text that the user reads. */
export function loadMsg<Entry extends { originMsg: unknown; text: string }>(entry: Entry): Entry {
  // The entry that was passed in stays as it is; the text is put into a shallow copy.
  return { ...entry, text: textOf(entry.originMsg as MessageEnvelope, words().Friends) }
}

/**
 * An unknown message gives undefined and never reaches `loadMsg`, which would fail on reading its
 * `originMsg`.
 */
export function loadMsgByMsgId(talkId: string | number, msgId: number): HistoryEntry | undefined {
  const entry = getMsgByMsgId(talkId, msgId)
  return entry && loadMsg(entry)
}

/** A message with whom it is from, who is named once: notices and invitations say that themselves. */
export function saidBy(entry: HistoryEntry): string {
  const { text, system, type, originMsg } = loadMsg(entry)
  return system || type === MsgConstant.MSG_INVITE_COWORK ? text : `${originMsg.user.name}: ${text}`
}

function textOf(envelope: MessageEnvelope, words: Words): string {
  const { name } = envelope.user
  switch (envelope.type) {
    case MsgConstant.MSG_SINGLE:
    case MsgConstant.MSG_GROUP:
      return contentText(envelope.message, name, words)
    case MsgConstant.MSG_ADD_FRIEND:
      return words.SYS_MSG_ADD_FRIEND
    case MsgConstant.MSG_ACCEPT_FRIEND:
      return words.SYS_FRIEND_REQ_ACCEPT
    case MsgConstant.MSG_REJECT:
      return words.SYS_MSG_REJ
    case MsgConstant.MSG_MODIFY_GROUP_NAME:
      return name + words.SYS_MSG_MOD_GROUP_NAME + envelope.message.name
    case MsgConstant.MSG_CREATE_GROUP: {
      const added = names(envelope.message.newMembers, words)
      return name + words.SYS_MSG_ADD_INTO_GROUP + added + words.SYS_MSG_ADD_INTO_GROUP2
    }
    case MsgConstant.MSG_REMOVE_MEMBER: {
      const { members } = envelope.message
      // This comes before the test for leaving: a user who is in the list reads that they were
      // removed, whoever sent the message.
      if (members.some(({ id }) => id === onlineUser()?.userId))
        return name + words.SYS_MSG_REMOVED_FROM_GROUP
      // Sender 5 with the members [5] has left; sender 5 with [6], or with [5, 6], has removed
      // others and gets the sentence with names.
      if (members.length === 1 && members[0]?.id === envelope.user.id) return name + words.SYS_MSG_LEAVE_GROUP
      return name + words.SYS_MSG_REMOVE_OUT_GROUP + names(members, words) + words.SYS_MSG_REMOVE_OUT_GROUP2
    }
    default:
      return ''
  }
}

function contentText(content: ChatContent, sender: string, words: Words): string {
  // Plain text has no `type` to choose by, so it has to be dealt with first.
  if (typeof content === 'string') return content
  if (content.type === MsgConstant.MSG_LOCATION) return content.message.message
  if (content.type === MsgConstant.MSG_INVITE_COWORK) return sender + words.SYS_INVITE_TO_COWORK
  if (content.type === MsgConstant.MSG_FILE) return content.message.fileName
  const key = contentTexts[content.type]
  return key ? words[key] : ''
}

/** Seven names at the most. */
const names = (members: readonly Person[], words: Words) =>
  members
    .slice(0, 7)
    .map(({ name }) => `${name} `)
    .join('') + (members.length >= 7 ? words.SYS_MSG_ETC : '')
