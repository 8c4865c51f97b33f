/** The conversation that gathers friend requests. */
export const friendRequests = 1

/** Also a cowork is a group. */
export const isGroupId = (id: string | number) => String(id).startsWith('Group_')

/** Ids of groups and coworks end with their maker's, so nobody can pass for the maker of somebody else's. */
export const makerOf = (groupId: string) => groupId.slice(groupId.lastIndexOf('_') + 1)

/** Now, in milliseconds, as chats and groups are stamped: whole seconds. */
export const wholeSecond = () => Math.floor(Date.now() / 1000) * 1000

export const newGroupId = (makerId: string) => `Group_${wholeSecond()}_${makerId}`
