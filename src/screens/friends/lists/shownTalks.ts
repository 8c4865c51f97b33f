import type { FriendListFile, HistoryEntry } from '@/conversation'
import type { Talk } from '../useTalks'

export interface ShownTalk {
  id: string
  title: string
  last: HistoryEntry
  hasUnread: boolean
}

/** So far the clock of a device may lie ahead of this one, in milliseconds. */
const tolerance = 86_400_000

/** When something was said last. Where a clock lay far ahead, what was said before is a better witness. */
function lastTime({ history }: Talk): number {
  const end = Date.now() + tolerance
  return history.findLast(({ originMsg }) => originMsg.time < end)?.originMsg.time ?? 0
}

/** Conversations with listed friends and groups, the newest first. What others have said stays kept, unseen. */
export function shownTalks(talks: Record<string, Talk>, list: FriendListFile | undefined): ShownTalk[] {
  const titles = new Map([
    ...(list?.userInfo ?? []).map(({ id, markName }) => [id, markName] as const),
    ...(list?.groupInfo ?? []).map(({ id, groupName }) => [id, groupName] as const),
  ])
  return Object.entries(talks)
    .sort(([, one], [, other]) => lastTime(other) - lastTime(one))
    .flatMap(([id, { history, unReadMsg }]) => {
      const [title, last] = [titles.get(id), history.at(-1)]
      return title && last ? [{ id, title, last, hasUnread: unReadMsg > 0 }] : []
    })
}
