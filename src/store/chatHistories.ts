/** Conversations grow for years. So their messages are kept in lists of their own, and the chat only says how many there are. */
import type { ChatState, Conversation, StoredMessage } from './slices/chat'

/** Messages by the name of their list. */
export type MessageLists = ReadonlyMap<string, readonly StoredMessage[]>

/** Adding a message writes its list anew, so that must stay short. */
const longest = 100

const listNames = (talk: readonly string[], messages: number) =>
  Array.from({ length: Math.ceil(messages / longest) }, (_, index) => JSON.stringify([...talk, index]))

/** The lists of each history that has been cut up before. What is in the store never changes, it is only replaced. */
const listsOf = new WeakMap<Conversation['history'], MessageLists>()
const listsOfAll = new WeakMap<ChatState, MessageLists>()

export function messageLists(chat: ChatState): MessageLists {
  const known = listsOfAll.get(chat)
  if (known) return known
  const all: [string, readonly StoredMessage[]][] = []
  eachConversation(chat, ({ history }: Conversation, talk) => {
    const lists = listsOf.get(history) ?? cutUp(history, talk)
    listsOf.set(history, lists)
    for (const list of lists) all.push(list)
  })
  const lists = new Map(all)
  listsOfAll.set(chat, lists)
  return lists
}

const cutUp = (history: Conversation['history'], talk: readonly string[]): MessageLists =>
  new Map(
    listNames(talk, history.length).map((name, index) => [
      name,
      history.slice(index * longest, (index + 1) * longest),
    ]),
  )

export const withoutHistories = (chat: ChatState): unknown =>
  eachConversation(chat, (conversation: Conversation) => ({
    ...conversation,
    history: conversation.history.length,
  }))

/** An earlier version has kept the messages within the chat: these stay as they are. */
export const withHistories = (kept: unknown, lists: MessageLists): unknown =>
  eachConversation(kept, (conversation: { history: unknown }, talk) => {
    const { history } = conversation
    if (typeof history !== 'number') return conversation
    return { ...conversation, history: listNames(talk, history).flatMap((name) => lists.get(name) ?? []) }
  })

function eachConversation<Talk>(
  chat: unknown,
  change: (conversation: Talk, talk: readonly string[]) => unknown,
): unknown {
  return withEach(chat, (talks, userId) =>
    userId === 'consumer'
      ? talks
      : withEach(talks, (talk, talkId) =>
          isRecord(talk) && 'history' in talk ? change(talk as Talk, [userId, talkId]) : talk,
        ),
  )
}

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const withEach = (value: unknown, change: (part: unknown, key: string) => unknown): unknown =>
  isRecord(value)
    ? Object.fromEntries(Object.entries(value).map(([key, part]) => [key, change(part, key)]))
    : value
