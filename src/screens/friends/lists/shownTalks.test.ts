/*
 * Checks how shownTalks orders conversations when some messages bear a time far ahead of now.
 */
import { expect, test } from 'vitest'
import type { FriendListFile, HistoryEntry } from '@/conversation'
import { shownTalks } from './shownTalks'

test('the conversation in which something was said last is on top, whatever the clock of a friend says', () => {
  const now = Date.now()
  const talk = (...minutesAgo: number[]) => ({
    unReadMsg: 0,
    history: minutesAgo.map((ago) => ({ originMsg: { time: now - ago * 60_000 } }) as HistoryEntry),
  })
  // In minutes, so its negative lies four years ahead.
  const fourYears = 4 * 365 * 24 * 60
  // What counts is 10 minutes for cy, 20 for bo and 30 for ann; di has no believable time and gets
  // 0.
  const talks = { ann: talk(30, -fourYears), bo: talk(20), cy: talk(40, 10), di: talk(-fourYears) }
  const userInfo = Object.keys(talks).map((id) => ({ id, markName: id }))
  const list = { userInfo, groupInfo: [] } as unknown as FriendListFile
  expect(shownTalks(talks, list).map(({ id }) => id)).toEqual(['cy', 'bo', 'ann', 'di'])
})
