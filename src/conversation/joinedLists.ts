import type { FriendListFile } from './friendList'

type Entries = readonly { id: string }[]

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const withId = (entries: unknown, id: string) =>
  (entries as Entries | undefined)?.find((entry) => entry.id === id)

/** What stands online, with the changes on top that this device has made since it `known` the same. */
function joined(known: unknown, own: unknown, online: unknown): unknown {
  if (isSame(own, known)) return online
  if (typeof own !== 'object' || typeof online !== 'object') return own
  if (Array.isArray(own)) {
    const ids = new Set([...(online as Entries), ...(own as Entries)].map(({ id }) => id))
    const entries = [...ids].map((id) => joined(withId(known, id), withId(own, id), withId(online, id)))
    return entries.filter((entry) => entry !== undefined)
  }
  const fields = Object.keys({ ...online, ...own }) as never[]
  return Object.fromEntries(
    fields.map((field) => [field, joined(known?.[field], own?.[field], online?.[field])]),
  )
}

/**
 * The friend list after another device of the account has changed it online. Nobody is lost who was added on either side,
 * also where the service has gone back to an older copy of its data: nobody has removed what is missing there. When the list
 * is exactly the one online, that one is answered.
 */
export function joinedLists(
  known: FriendListFile | undefined,
  own: FriendListFile | undefined,
  online: FriendListFile,
): FriendListFile {
  if (!own) return online
  const contentOf = ({ userInfo, groupInfo }: FriendListFile) => ({ userInfo, groupInfo })
  const isOlder = known !== undefined && online.rev < known.rev
  const before = known && !isOlder ? contentOf(known) : { userInfo: [], groupInfo: [] }
  const content = joined(before, contentOf(own), contentOf(online)) as ReturnType<typeof contentOf>
  if (own.rev <= online.rev && isSame(content, contentOf(online))) return online
  return { ...own, ...content, rev: Math.max(own.rev, online.rev + 1) }
}
