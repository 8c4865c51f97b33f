/*
 * Describes the friend list of an account, checks it after it was read from a file, and works out
 * its edited forms. `checkedList` lets unusable entries go instead of refusing the whole list for
 * them. The functions in `edits` take a list and answer one without changing what they got:
 * whatever differs is a copy. Nothing is kept or written here, so the caller has to store the
 * answer.
 */
import type { Person } from './MessageEnvelope'

export interface FriendEntry extends Person {
  /** What this user calls the friend. */
  markName: string
  /** 1: a friend. 2: asked and not yet answered. 0: the other side has ended it. */
  info: { isFriend: 0 | 1 | 2 }
}

export interface GroupEntry {
  id: string
  groupName: string
  masterID: string
  members: Person[]
}

/** Friends and groups of an account, as kept in its file. Every change raises `rev`. */
export interface FriendListFile {
  /**
   * The edits below carry it over as it is, so raising it is up to whoever keeps their answer.
   */
  rev: number
  user: string
  userInfo: FriendEntry[]
  groupInfo: GroupEntry[]
}

type List = FriendListFile

export const emptyList = (user: string): List => ({ rev: 0, user, userInfo: [], groupInfo: [] })

/** What was read from a file, without entries that are no good; nothing when it isn't this account's. */
export function checkedList(text: string, owner: string): List | undefined {
  const kept = parsed(text)
  // A list that names no user is taken for the owner's; only one that names somebody else is
  // refused.
  if (!kept || (kept.user !== undefined && kept.user !== owner)) return undefined
  return {
    ...kept,
    user: owner,
    rev: typeof kept.rev === 'number' ? kept.rev : 0,
    userInfo: listOf(kept.userInfo).filter(isFriendEntry),
    groupInfo: listOf(kept.groupInfo).filter(isGroupEntry),
  }
}

function parsed(text: string): Record<keyof List, unknown> | undefined {
  try {
    const value = JSON.parse(text)
    return typeof value === 'object' && value !== null && !Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
const isPerson = (value: unknown) => Boolean((value as Person)?.id && (value as Person).name)
/**
 * `isFriend` is compared with undefined, since 0 is a valid value: a test for truth would drop the
 * friends who have ended it.
 */
const isFriendEntry = (value: unknown): value is FriendEntry =>
  isPerson(value) &&
  Boolean((value as FriendEntry).markName) &&
  (value as FriendEntry).info?.isFriend !== undefined
/**
 * One member without id or name costs the whole group its place; an empty list of members passes.
 */
function isGroupEntry(value: unknown): value is GroupEntry {
  const { id, groupName, masterID, members } = (value ?? {}) as GroupEntry
  return Boolean(id && groupName && masterID) && Array.isArray(members) && members.every(isPerson)
}

const withFriend = (list: List, id: string, change: (friend: FriendEntry) => FriendEntry): List => {
  const place = list.userInfo.findIndex((friend) => friend.id === id)
  return place < 0 ? list : { ...list, userInfo: list.userInfo.with(place, change(list.userInfo[place]!)) }
}
const withGroup = (list: List, id: string, change: (group: GroupEntry) => GroupEntry): List => {
  const place = list.groupInfo.findIndex((group) => group.id === id)
  return place < 0 ? list : { ...list, groupInfo: list.groupInfo.with(place, change(list.groupInfo[place]!)) }
}
const isListed = (entries: readonly { id: string }[], id: string) => entries.some((entry) => entry.id === id)

const without = <Entry extends { id: string }>(entries: readonly Entry[], id: string) =>
  entries.filter((entry) => entry.id !== id)

/** The changes that users and their friends make. One that asks for nothing answers the list that it got. */
export const edits = {
  // A friend who is listed already stays as is, even if the name or `info` differs.
  addToFriendList: (list: List, friend: FriendEntry): List =>
    isListed(list.userInfo, friend.id) ? list : { ...list, userInfo: [...list.userInfo, friend] },

  modifyIsFriend: (list: List, id: string, isFriend: FriendEntry['info']['isFriend']): List =>
    withFriend(list, id, (friend) => ({ ...friend, info: { ...friend.info, isFriend } })),

  /** An empty name gives the friend's own back. */
  modifyFriendList: (list: List, id: string, markName: string): List => ({
    ...withFriend(list, id, (friend) => ({ ...friend, markName: markName || friend.name })),
  }),

  delFromFriendList: (list: List, id: string): List => ({ ...list, userInfo: without(list.userInfo, id) }),

  addToGroupList: (list: List, group: GroupEntry): List =>
    isListed(list.groupInfo, group.id) ? list : { ...list, groupInfo: [...list.groupInfo, group] },

  delFromGroupList: (list: List, id: string): List => ({ ...list, groupInfo: without(list.groupInfo, id) }),

  // An empty name leaves the group's name as it is, since a group has no other name to go back to.
  modifyGroupList: (list: List, id: string, name: string): List => ({
    ...withGroup(list, id, (group) => ({ ...group, groupName: name || group.groupName })),
  }),

  // Goes member by member, so doubles within `members` are dropped, too: a group of bo that is
  // given bo, cy, cy becomes bo, cy.
  addGroupMember: (list: List, id: string, members: readonly Person[]): List =>
    withGroup(list, id, (group) => ({ ...group, members: members.reduce(withMember, group.members) })),

  // Goes by id alone. A group that loses its last member stays listed, with no members.
  removeGroupMember: (list: List, id: string, members: readonly Person[]): List =>
    withGroup(list, id, (group) => ({
      ...group,
      members: group.members.filter((member) => !isListed(members, member.id)),
    })),
}

const withMember = (members: Person[], { id, name }: Person) =>
  isListed(members, id) ? members : [...members, { id, name }]
