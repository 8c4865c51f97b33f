import { createAction, createReducer, original } from '@reduxjs/toolkit'
import { setter } from '../setter'

export interface StoredMessage {
  /** Its place in the history. */
  msgId: number
  type: number
  originMsg: unknown
  text: string
  unReadMsg: boolean
  system: boolean
  /** An own message that the others don't have yet. */
  outgoing?: 'sending' | 'failed'
  /** An own message goes out under this, however often. */
  letterId?: string
  /** Where the dataset that came with it lies, once it was imported. */
  importedAs?: { server: string; alias: string; dataset: string }
  [more: string]: unknown
}

export interface Conversation {
  unReadMsg: number
  history: StoredMessage[]
  /** What was typed and not sent yet. */
  draft?: string
}

/** One account's conversations by the id of the other user or of the group; 1 holds the friend requests. */
export type Conversations = Record<string, Conversation>

export interface ChatState {
  coworkNewMessage: number
  consumer?: unknown
  /** Ids of the letters that each account has read last: one that comes again stands there already. */
  handledLetters?: Record<string, readonly string[]>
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
        'msgId' | 'originMsg' | 'text' | 'unReadMsg' | 'system' | 'outgoing'
      >)
    | { operate: 'draft'; draft: string }
    | { operate: 'edit'; msgId: number; editItem: Partial<StoredMessage> }
  )
export interface ChatEdit extends InConversation {
  msgId: number
  editItem: Partial<StoredMessage>
}

export const ADD_CHAT = createAction<ChatRecord>('ADD_CHAT')
/** What letters have brought, and their ids: both are kept together or not at all. */
export const RECEIVE_CHAT = createAction<{
  userId: string
  letters: readonly string[]
  records: readonly ChatRecord[]
}>('RECEIVE_CHAT')
export const EDIT_CHAT = createAction<ChatEdit>('EDIT_CHAT')
export const SET_CONSUMER = createAction<unknown>('SET_CONSUMER')
export const SET_COWORK_NEW_MESSAGE = createAction<number>('SET_COWORK_NEW_MESSAGE')

const friendRequest = 901
const friendRequests = 1
/** More than usually come between a letter and its being sent again. */
const rememberedLetters = 1000

const initial: ChatState = { coworkNewMessage: 0 }

/** What was said, for each account that has talked on this device. */
export const chat = createReducer(initial, (on) => {
  on.addCase(ADD_CHAT, (state, { payload }) => withRecords(original(state)!, payload.userId, [payload]))
    .addCase(RECEIVE_CHAT, (state, { payload: { userId, letters, records } }) => {
      const before = original(state)!
      const known = own(before.handledLetters ?? {}, userId) ?? []
      const handledLetters = {
        ...before.handledLetters,
        [userId]: [...known, ...letters].slice(-rememberedLetters),
      }
      return { ...withRecords(before, userId, records), handledLetters }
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

/** Histories are long, so each one is copied once for all of its records. */
function withRecords(state: ChatState, userId: string, records: readonly ChatRecord[]): ChatState {
  const talks: Conversations = { ...(own(state, userId) as Conversations | undefined) }
  const copies = new Set<Conversation>()
  for (const record of records) {
    const talkId = record.type === friendRequest ? friendRequests : record.talkId
    let talk = own(talks, talkId)
    if (!talk || !copies.has(talk)) {
      talk = { ...talk, unReadMsg: talk?.unReadMsg ?? 0, history: [...(talk?.history ?? [])] }
      copies.add(talk)
      talks[talkId] = talk
    }
    change(talk, record)
    if (record.operate === 'del') delete talks[record.talkId]
  }
  return { ...state, [userId]: talks }
}

function change(talk: Conversation, record: ChatRecord): void {
  switch (record.operate) {
    case 'unRead':
      talk.unReadMsg = 1
      break
    case 'read':
      talk.unReadMsg = 0
      break
    case 'draft':
      talk.draft = record.draft
      break
    case 'add': {
      const { userId, talkId, operate, ...message } = record
      talk.unReadMsg += message.unReadMsg ? 1 : 0
      talk.history.push({ ...message, msgId: talk.history.length })
      break
    }
    case 'edit': {
      const message = talk.history[record.msgId]
      if (message) talk.history[record.msgId] = { ...message, ...record.editItem }
    }
  }
}

export const addChat = setter(ADD_CHAT)
export const receiveChat = setter(RECEIVE_CHAT)
export const editChat = setter(EDIT_CHAT)
export const setConsumer = setter(SET_CONSUMER)
/** 1 for each new message, -1 when one is read, 0 to begin anew. */
export const setCoworkNewMessage = setter(SET_COWORK_NEW_MESSAGE)
