import { createAction, createReducer } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface StoredMessage {
  /** Its place in the history. */
  msgId: number
  type: number
  originMsg: unknown
  text: string
  unReadMsg: boolean
  system: boolean
  [more: string]: unknown
}

export interface Conversation {
  unReadMsg: number
  history: StoredMessage[]
}

/** One account's conversations by the id of the other user or of the group; 1 holds the friend requests. */
export type Conversations = Record<string, Conversation>

export interface ChatState {
  coworkNewMessage: number
  consumer?: unknown
  [userId: string]: unknown
}

interface InConversation {
  userId: string
  talkId: string | number
  type?: number
}
export type ChatRecord = InConversation &
  (
    | { operate: 'unRead' | 'read' | 'del' }
    | ({ operate: 'add'; type: number } & Pick<
        StoredMessage,
        'msgId' | 'originMsg' | 'text' | 'unReadMsg' | 'system'
      >)
    | { operate: 'edit'; msgId: number; editItem: Partial<StoredMessage> }
  )
export interface ChatEdit extends InConversation {
  msgId: number
  editItem: Partial<StoredMessage>
}

export const ADD_CHAT = createAction<ChatRecord>('ADD_CHAT')
export const EDIT_CHAT = createAction<ChatEdit>('EDIT_CHAT')
export const SET_CONSUMER = createAction<unknown>('SET_CONSUMER')
export const SET_COWORK_NEW_MESSAGE = createAction<number>('SET_COWORK_NEW_MESSAGE')

const friendRequest = 901
const friendRequests = 1

const initial: ChatState = { coworkNewMessage: 0 }

/** What was said, for each account that has talked on this device. */
export const chat = createReducer(initial, (on) => {
  on.addCase(ADD_CHAT, (state, { payload: record }) => {
    const talks = (own(state, record.userId) as Conversations | undefined) ?? {}
    const talkId = record.type === friendRequest ? friendRequests : record.talkId
    const next = withChange(own(talks, talkId) ?? { unReadMsg: 0, history: [] }, record)
    const changed: Conversations = { ...talks, [talkId]: next }
    if (record.operate === 'del') delete changed[record.talkId]
    return { ...state, [record.userId]: changed }
  })
    .addCase(EDIT_CHAT, (state, { payload: { userId, talkId, msgId, editItem } }) => {
      const talk = own((own(state, userId) ?? {}) as Conversations, talkId)
      const message = talk?.history[msgId]
      if (message) Object.assign(message, editItem)
    })
    .addCase(SET_CONSUMER, (state, { payload }) => {
      state.consumer = payload
    })
    .addCase(SET_COWORK_NEW_MESSAGE, (state, { payload }) => {
      state.coworkNewMessage = payload === 0 ? 0 : state.coworkNewMessage + payload
    })
})

/** Ids come from servers, so names that every object answers must not count as known. */
function own<Value>(record: Record<string, Value>, key: string | number): Value | undefined {
  return Object.hasOwn(record, key) ? record[key] : undefined
}

function withChange(talk: Conversation, record: ChatRecord): Conversation {
  switch (record.operate) {
    case 'unRead':
      return { ...talk, unReadMsg: 1 }
    case 'read':
      return { ...talk, unReadMsg: 0 }
    case 'add': {
      const { msgId, type, originMsg, text, unReadMsg, system } = record
      return {
        unReadMsg: talk.unReadMsg + (unReadMsg ? 1 : 0),
        history: [...talk.history, { msgId, type, originMsg, text, unReadMsg, system }],
      }
    }
    case 'edit': {
      const message = talk.history[record.msgId]
      if (!message) return talk
      return { ...talk, history: talk.history.with(record.msgId, { ...message, ...record.editItem }) }
    }
    default:
      return talk
  }
}

export const addChat = setter(ADD_CHAT)
export const editChat = setter(EDIT_CHAT)
export const setConsumer = setter(SET_CONSUMER)
/** 1 for each new message, -1 when one is read, 0 to begin anew. */
export const setCoworkNewMessage = setter(SET_COWORK_NEW_MESSAGE)
