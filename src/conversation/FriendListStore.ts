import { UserType } from '@/constants/UserType'
import { files } from '@/platform/files/files'
import { createListeners } from '@/platform/listeners'
import { createQueue } from '@/platform/queue'
import type { UserRecord } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { checkedList, edits, emptyList, type FriendListFile } from './friendList'
import { joinedLists } from './joinedLists'
import { onlineFriendList } from './onlineFriendList'

type Account = Partial<UserRecord> & { userId?: string }
type Change = (list: FriendListFile) => FriendListFile
type Rest<Edit> = Edit extends (list: FriendListFile, ...values: infer Values) => unknown ? Values : never

/** Milliseconds until what couldn't be sent is tried again. */
const pause = 30_000

let owner: Account | undefined
let list: FriendListFile | undefined
/** Rejected while the device can't read it; then nothing may take its place. */
let loading: Promise<void> = Promise.resolve()
let saving: Promise<void> | undefined
let syncing: Promise<boolean> | undefined
let retry: ReturnType<typeof setTimeout> | undefined
const listeners = createListeners()
const onDevice = createQueue()
const online = createQueue()

const fileOf = (user: Account, name = 'friend.list') => `${accountFolder(user.userName)}Data/Temp/${name}`
const isOwner = (user: Account) => owner?.userId === user.userId
const friend = (id: string | number) => list?.userInfo.find((entry) => entry.id === id)
const group = (id: string | number) => list?.groupInfo.find((entry) => entry.id === id)

function show(next: FriendListFile | undefined): void {
  if (next === list) return
  list = next
  listeners.tell()
}

async function read(user: Account, name?: string): Promise<FriendListFile | undefined> {
  const file = fileOf(user, name)
  return (await files.exists(file)) ? checkedList(await files.readText(file), user.userId!) : undefined
}

/** Whose list it is from now on. The same account's stays until it has been read anew. */
function init(user: Account): void {
  if (!isOwner(user)) show(undefined)
  owner = UserType.isOnlineUser(user as UserRecord) && user.userId ? user : undefined
}

async function getLocalFriendList(): Promise<FriendListFile | undefined> {
  const user = owner
  if (!user) return undefined
  loading = onDevice(async () => {
    const kept = await read(user)
    if (isOwner(user)) show(kept)
  })
  await loading
  return list
}

/** Changes that come while the device is busy are written together. */
function save(): Promise<void> {
  const user = owner!
  saving ??= onDevice(async () => {
    saving = undefined
    if (isOwner(user) && list) await files.write(fileOf(user), JSON.stringify(list))
  })
  return saving
}

/** Everybody sees the change at once. Fulfilled when the device has kept it; online it goes by itself. */
async function edit(change: Change): Promise<void> {
  if (!list) await loading
  if (!owner) return
  const before = list ?? emptyList(owner.userId!)
  const next = change(before)
  if (next === before) return
  show({ ...next, rev: next.rev + 1 })
  await save()
  void keepInStep()
}

const named =
  <Name extends keyof typeof edits>(name: Name) =>
  (...values: Rest<(typeof edits)[Name]>): Promise<void> => {
    const change = edits[name] as (list: FriendListFile, ...values: unknown[]) => FriendListFile
    return edit((now) => change(now, ...values))
  }

async function sync(): Promise<boolean> {
  const user = owner
  if (!user) return false
  await loading
  const [side, knownFile] = [fileOf(user, 'ol_fl'), fileOf(user, 'friend.list.online')]
  const text = await onlineFriendList.read(side)
  const theirs = text === undefined ? undefined : checkedList(text, user.userId!)
  const known = await read(user, 'friend.list.online')
  if (!isOwner(user)) return false
  const next = theirs ? joinedLists(known, list, theirs) : list
  if (!next) return true
  if (next !== list) {
    show(next)
    await save()
  }
  const sent = JSON.stringify(next)
  try {
    if (next !== theirs) {
      await files.write(side, sent)
      await onlineFriendList.replace(side)
      await files.remove(side)
    }
    // Not before the others can read it: what differs from this is what they still have to get.
    await files.write(knownFile, sent)
  } catch (error) {
    console.warn(`Other devices don't have all friends yet: ${error}`)
    tryLater()
  }
  return true
}

/** One at a time; whoever asks while one runs waits for the next, together with all others. */
function syncOnlineFriendList(): Promise<boolean> {
  syncing ??= online(() => {
    syncing = undefined
    return sync()
  }).catch((error) => {
    console.warn(`The friend list isn't the same online: ${error}`)
    return false
  })
  return syncing
}

async function keepInStep(): Promise<void> {
  if (!(await syncOnlineFriendList())) tryLater()
}

function tryLater(): void {
  clearTimeout(retry)
  if (owner) retry = setTimeout(keepInStep, pause)
}

/** Friends and groups of the account that is logged in. What it answers is never changed, only replaced. */
export const FriendListStore = {
  init,
  getLocalFriendList,
  syncOnlineFriendList,
  initLocalFriendList(user: Account): void {
    init(user)
    getLocalFriendList().catch((error) => console.error(`The friend list can't be read: ${error}`))
  },
  /** True once this device knows all friends. What only it knows goes online by itself. */
  async initFriendList(user: Account): Promise<boolean> {
    init(user)
    await getLocalFriendList()
    return syncOnlineFriendList()
  },
  /** Tells of every change. The answer ends it. */
  subscribe: listeners.add,

  getFriendList: () => list,
  findFromFriendList: friend,
  getFriend: friend,
  getIsFriend: (id: string | number) => friend(id)?.info.isFriend,
  isFriend: (id: string | number) => friend(id)?.info.isFriend === 1,
  findFromGroupList: group,
  getGroup: group,
  getGroupMember: (groupId: string, id: string) => group(groupId)?.members.find((member) => member.id === id),
  /** Fails for a group that isn't listed. */
  readGroupMemberList(groupId: string) {
    const known = group(groupId)
    if (!known) throw new Error(`Nobody knows the group ${groupId}`)
    return structuredClone(known.members)
  },
  isInGroup: (groupId: string, id: string) => FriendListStore.getGroupMember(groupId, id) !== undefined,

  edit,
  /** Takes a whole list, as JSON text, in place of the present one. */
  async saveHelper(text: string, done?: () => void): Promise<void> {
    await edit((now) => checkedList(text, now.user) ?? now)
    done?.()
  },
  upload: syncOnlineFriendList,
  /** Drops what is of no use in the list. */
  checkFriendList(): void {
    if (list && owner?.userId) show(checkedList(JSON.stringify(list), owner.userId))
  },
  addToFriendList: named('addToFriendList'),
  modifyIsFriend: named('modifyIsFriend'),
  modifyFriendList: named('modifyFriendList'),
  delFromFriendList: named('delFromFriendList'),
  addToGroupList: named('addToGroupList'),
  delFromGroupList: named('delFromGroupList'),
  modifyGroupList: named('modifyGroupList'),
  addGroupMember: named('addGroupMember'),
  removeGroupMember: named('removeGroupMember'),
}
