/*
 * Checks how a friend list is joined from three copies: the one last known to be online, this
 * device's own and the one online now. A small builder makes whole lists from short words, so that
 * each case compares revision, content and order at once.
 */
import { expect, test } from 'vitest'
import type { FriendListFile } from './friendList'
import { joinedLists } from './joinedLists'

/** Each word is a friend: its name, and after ":" what the user calls her. */
const list = (rev: number, words: string): FriendListFile => ({
  rev,
  user: '1',
  userInfo: words
    .split(' ')
    .filter(Boolean)
    .map((word) => word.split(':'))
    .map(([name = '', markName = name]) => ({ id: name, name, markName, info: { isFriend: 1 } })),
  groupInfo: [],
})

// Online entries come first and those added here follow. With own revision 6 and online revision
// 6, the joined list gets max(6, 6 + 1) = 7, so that it counts as newer than both.
test.each([
  ['only the other device has changed it', list(5, 'ann'), list(5, 'ann'), list(7, 'ann bo'), 7, 'ann bo'],
  ['only this one has', list(5, 'ann'), list(7, 'ann bo'), list(5, 'ann'), 7, 'ann bo'],
  ['both have', list(5, 'ann'), list(9, 'ann bo'), list(7, 'ann cy'), 9, 'ann cy bo'],
  ['both have, as often', list(5, 'ann'), list(6, 'ann bo'), list(6, 'ann cy'), 7, 'ann cy bo'],
  ['both have changed one friend', list(5, 'ann'), list(6, 'ann:sis'), list(7, ''), 8, 'ann:sis'],
  ['a friend was removed there', list(5, 'ann bo'), list(5, 'ann bo'), list(6, 'bo'), 6, 'bo'],
  ['a friend was removed here', list(5, 'ann bo'), list(6, 'bo'), list(8, 'ann bo cy'), 9, 'bo cy'],
  ['the service has only an older copy', list(6, 'ann bo'), list(6, 'ann bo'), list(5, 'ann'), 6, 'ann bo'],
  ['this device has never seen the other one', undefined, list(2, 'ann'), list(5, 'bo'), 6, 'bo ann'],
  ['this device has none', list(5, 'ann'), undefined, list(5, 'ann'), 5, 'ann'],
])('a friend list when %s', (_, known, own, online, rev, friends) => {
  expect(joinedLists(known, own, online)).toEqual(list(rev, friends))
})

test('members whom both devices have added to a group are all there', () => {
  const withMembers = (rev: number, ...ids: string[]): FriendListFile => {
    const members = ids.map((id) => ({ id, name: id }))
    return { ...list(rev, ''), groupInfo: [{ id: 'Group_1_1', groupName: 'g', masterID: '1', members }] }
  }
  const joined = joinedLists(
    withMembers(1, '1', '2'),
    withMembers(2, '1', '2', '3'),
    withMembers(2, '1', '4'),
  )
  // Member 2 goes, as this device left it unchanged and it is missing online. Member 3 was added
  // here and follows 4, which stands online.
  expect(joined).toEqual(withMembers(3, '1', '4', '3'))
})
