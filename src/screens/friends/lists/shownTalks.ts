import type { FriendListFile, HistoryEntry } from '@/conversation'
import type { Talk } from '../useTalks'

export interface ShownTalk {
  id: string
  title: string
  last: HistoryEntry
  hasUnread: boolean
}

/** Conversations with listed friends and groups, the newest first. What others have said stays kept, unseen. */
export function shownTalks(talks: Record<string, Talk>, list: FriendListFile | undefined): ShownTalk[] {
  const titles = new Map([
    ...(list?.userInfo ?? []).map(({ id, markName }) => [id, markName] as const),
    ...(list?.groupInfo ?? []).map(({ id, groupName }) => [id, groupName] as const),
  ])
  return Object.entries(talks)
    .flatMap(([id, { history, unReadMsg }]) => {
      const [title, last] = [titles.get(id), history.at(-1)]
      return title && last ? [{ id, title, last, hasUnread: unReadMsg > 0 }] : []
    })
    .sort((one, other) => other.last.originMsg.time - one.last.originMsg.time)
}
