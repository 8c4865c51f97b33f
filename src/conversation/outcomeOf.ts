import { edits, type FriendListFile } from './friendList'
import { isGroupId, makerOf } from './ids'
import type { CoworkEnvelope, MessageEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

/** What a message asks of the device that gets it. */
export interface Outcome {
  edit?: (list: FriendListFile) => FriendListFile
  /** Types of the messages that go back to the sender. */
  answers?: readonly number[]
  /** It stands in the history from now on. */
  isKept?: boolean
  /** The user hears of it. */
  isTold?: boolean
  /** The group is over for this user, and its conversation goes. */
  ends?: 'removed' | 'disbanded'
}

const told: Outcome = { isKept: true, isTold: true }
const nothing: Outcome = {}

/** The gateway proves who a message is from. What the sender may change, only this device's own list can tell. */
export function outcomeOf(
  envelope: Exclude<MessageEnvelope, CoworkEnvelope>,
  me: string,
  list: FriendListFile,
): Outcome {
  const { id: sender, groupID } = envelope.user
  /** 0 as well as nothing: no friend. */
  const state = list.userInfo.find(({ id }) => id === sender)?.info.isFriend
  const group = list.groupInfo.find(({ id }) => id === groupID)
  const isMember = group?.members.some(({ id }) => id === sender) ?? false
  const isMaker = makerOf(groupID) === sender

  switch (envelope.type) {
    case MsgConstant.MSG_SINGLE:
      return state ? told : { answers: [MsgConstant.MSG_DEL_FRIEND, MsgConstant.MSG_REJECT] }
    case MsgConstant.MSG_GROUP:
      return group ? told : nothing

    case MsgConstant.MSG_ADD_FRIEND: {
      if (state === undefined) return { isKept: true }
      const answers = [MsgConstant.MSG_ACCEPT_FRIEND]
      return state === 1 ? { answers } : { answers, edit: (now) => edits.modifyIsFriend(now, sender, 1) }
    }
    case MsgConstant.MSG_ACCEPT_FRIEND:
      return state === undefined ? nothing : { ...told, edit: (now) => edits.modifyIsFriend(now, sender, 1) }
    case MsgConstant.MSG_DEL_FRIEND:
      return { edit: (now) => edits.modifyIsFriend(now, sender, 0) }
    case MsgConstant.MSG_REJECT:
      return state === undefined ? nothing : told

    case MsgConstant.MSG_CREATE_GROUP: {
      const { oldMembers, newMembers } = envelope.message
      if (group)
        return isMember ? { ...told, edit: (now) => edits.addGroupMember(now, groupID, newMembers) } : nothing
      // Strangers can't put anybody into a group.
      const isInvited = state && isGroupId(groupID) && newMembers.some(({ id }) => id === me)
      if (!isInvited) return nothing
      const members = [...oldMembers, ...newMembers]
      const groupName = envelope.user.groupName || members.map(({ name }) => name).join('、')
      const added = { id: groupID, members, groupName, masterID: makerOf(groupID) }
      return { ...told, edit: (now) => edits.addToGroupList(now, added) }
    }
    case MsgConstant.MSG_REMOVE_MEMBER: {
      const { members } = envelope.message
      const isLeaving = members.every(({ id }) => id === sender)
      if (!isMember || !(isLeaving || isMaker)) return nothing
      if (members.some(({ id }) => id === me))
        return { ends: 'removed', edit: (now) => edits.delFromGroupList(now, groupID) }
      return { ...told, edit: (now) => edits.removeGroupMember(now, groupID, members) }
    }
    case MsgConstant.MSG_DISBAND_GROUP:
      return group && isMaker
        ? { ends: 'disbanded', edit: (now) => edits.delFromGroupList(now, groupID) }
        : nothing
    case MsgConstant.MSG_MODIFY_GROUP_NAME: {
      const { name } = envelope.message
      return isMember ? { ...told, edit: (now) => edits.modifyGroupList(now, groupID, name) } : nothing
    }
  }
}
