import { UserType } from '@/constants/UserType'
import { createQueue } from '@/platform/queue'
import type { UserRecord } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { checkedList, edits, emptyList, type FriendListFile } from './friendList'

type Account = Partial<UserRecord> & { userId?: string }
type Rest<Edit> = Edit extends (list: FriendListFile, ...values: infer Values) => unknown ? Values : never

let owner: Account | undefined
let list: FriendListFile | undefined
let loading: Promise<unknown> | undefined
const listeners = new Set<() => void>()
const inTurn = createQueue()

const fileOf = (user: Account) => `${accountFolder(user.userName)}Data/Temp/friend.list`
const friend = (id: string | number) => list?.userInfo.find((entry) => entry.id === id)
const group = (id: string | number) => list?.groupInfo.find((entry) => entry.id === id)

function show(next: FriendListFile | undefined): void {
  if (next === list) return
  list = next
  for (const listener of listeners) listener()
}

/** What is shown stays until this account's list has been read anew. */
function init(user: Account): void {
  if (owner?.userId !== user.userId) show(undefined)
  owner = UserType.isOnlineUser(user as UserRecord) && user.userId ? user : undefined
}

async function getLocalFriendList(): Promise<FriendListFile | undefined> {
  const user = owner
  if (!user) return undefined
  loading = inTurn(async () => {
    const file = fileOf(user)
    const text = (await FileTools.fileIsExist(file)) ? await FileTools.readFile(file) : ''
    if (user === owner) show(checkedList(text, user.userId!))
  })
  await loading
  return list
}

/** Fulfilled once the device has kept it. */
async function save(): Promise<void> {
  const user = owner!
  await inTurn(async () => {
    if (user !== owner || !list) return
    if (!(await FileTools.writeFile(fileOf(user), JSON.stringify(list))))
      throw new Error("The friend list can't be kept")
  })
}

/** Where nothing is loaded, only an addition has something to change. */
const edit =
  <Name extends keyof typeof edits>(name: Name) =>
  async (...values: Rest<(typeof edits)[Name]>): Promise<void> => {
    if (!list) await loading
    const before = list ?? (name.startsWith('addTo') && owner ? emptyList(owner.userId!) : undefined)
    if (!before) return
    const change = edits[name] as (list: FriendListFile, ...values: unknown[]) => FriendListFile
    const next = change(before, ...values)
    if (next === before) return
    show({ ...next, rev: next.rev + 1 })
    await save()
  }

/** Friends and groups of the account that is logged in. What it answers is never changed, only replaced. */
export const FriendListStore = {
  init,
  initLocalFriendList(user: Account): void {
    init(user)
    void getLocalFriendList()
  },
  /** True once the list is the same on this device and online. */
  async initFriendList(user: Account): Promise<boolean> {
    init(user)
    await getLocalFriendList()
    return FriendListStore.syncOnlineFriendList()
  },
  getLocalFriendList,
  async syncOnlineFriendList(): Promise<boolean> {
    return owner !== undefined
  },
  /** Tells of every change. The answer ends it. */
  subscribe(listener: () => void): () => void {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },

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

  addToFriendList: edit('addToFriendList'),
  modifyIsFriend: edit('modifyIsFriend'),
  modifyFriendList: edit('modifyFriendList'),
  delFromFriendList: edit('delFromFriendList'),
  addToGroupList: edit('addToGroupList'),
  delFromGroupList: edit('delFromGroupList'),
  modifyGroupList: edit('modifyGroupList'),
  addGroupMember: edit('addGroupMember'),
  removeGroupMember: edit('removeGroupMember'),
}
