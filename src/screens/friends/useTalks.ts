import type { HistoryEntry } from '@/conversation'
import { type Conversation, type Conversations, useStore } from '@/store'

export interface Talk extends Conversation {
  history: HistoryEntry[]
}

const none: Record<string, Talk> = {}

/** What the account at work has talked, by the friend's or the group's id. */
export const useTalks = () =>
  useStore(({ chat, user }) => {
    const talks = chat[String(user.currentUser.userId)] as Conversations | undefined
    return (talks ?? none) as Record<string, Talk>
  })
