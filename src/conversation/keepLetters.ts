/*
 * Turns a batch of letters into edits of the friend list, one change of the chat history and what
 * the user gets to see. Each letter is first judged against the friend list; from the outcome come
 * its records, perhaps an invitation, and a notice that waits until the store has changed. Friend
 * list edits are awaited before the store is touched, and pages, coworks and notifications follow
 * after it.
 */
import { OMessageService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { appState } from '@/platform/appState'
import { addInvite, type ChatRecord, type CoworkInvitation, receiveChat, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { leaveCoworkOf } from './coworkOperations'
import type { OnlineUser } from './currentUser'
import { FriendListStore } from './FriendListStore'
import { emptyList } from './friendList'
import { getMsgId, recordOf } from './histories'
import { wholeSecond } from './ids'
import type { CoworkEnvelope, InvitationContent, MessageEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { openChat } from './openChat'
import { type Outcome, outcomeOf } from './outcomeOf'
import { PushNotifications } from './PushNotifications'
import { isGroupMsg } from './sendMessage'

export interface Letter {
  id: string
  /**
   * News of a cowork is excluded because the inbox hands it on directly and keeps no record of it.
   */
  envelope: Exclude<MessageEnvelope, CoworkEnvelope>
}

/**
 * Does what letters ask for. What they say changes the store once, together with their ids, so that nothing is lost and nothing
 * stands there twice. Before that, the device has kept what they change among friends and groups.
 */
export async function keepLetters(me: OnlineUser, letters: readonly Letter[]): Promise<void> {
  const saved: Promise<void>[] = []
  // The list is read anew for each letter, so that one letter is judged by what earlier ones have
  // already changed in it.
  const judged = letters.map(({ envelope }) => {
    const list = FriendListStore.getFriendList() ?? emptyList(me.userId)
    const outcome = outcomeOf(envelope, me.userId, list)
    if (outcome.edit) saved.push(FriendListStore.edit(outcome.edit))
    for (const type of outcome.answers ?? []) reply(me, envelope.user.id, type)
    return { envelope, outcome }
  })
  // If an edit fails, this throws before any id is stored as handled, and the inbox reports none
  // of the batch as done. Answers may have gone out by then.
  if (saved.length > 0) await Promise.all(saved)

  // Read only after the wait, since the user may have changed pages meanwhile. The length before
  // the change tells which entries are new: with 3 before and 5 after, the page receives ids 3 and
  // 4.
  const { page } = openChat
  const shown = page ? getMsgId(page.targetId) : 0
  const effects = judged.map(({ envelope, outcome }) => effectOf(me.userId, envelope, outcome))
  const records = effects.flatMap((each) => each.records)
  // Before their letters count as handled: the page may end in between.
  for (const { invitation } of effects) if (invitation) void store.dispatch(addInvite(invitation))
  void store.dispatch(receiveChat({ userId: me.userId, letters: letters.map(({ id }) => id), records }))
  if (page) for (let id = shown; id < getMsgId(page.targetId); id++) page.onReceive(id)
  for (const { envelope, outcome } of judged)
    if (outcome.ends || envelope.type === MsgConstant.MSG_DEL_FRIEND) await leaveCoworkOf(talkOf(envelope))
  for (const { tell } of effects) tell?.()
  if (!PushNotifications.areAllowed() || (page && appState.isActive())) return
  // A later letter replaces an earlier one with the same groupID: two from bo and one from a group
  // give two notifications, bo's with the last letter.
  const told = judged.filter(({ outcome }) => outcome.isTold).map(({ envelope }) => envelope)
  // One for each conversation: many letters may have waited.
  for (const envelope of new Map(told.map((each) => [each.user.groupID, each])).values())
    void PushNotifications.sendLocalNotification(envelope)
}

/**
 * Nobody waits for the answer to arrive; a failure is only logged and doesn't hold up the letters.
 */
function reply({ userId, nickname }: OnlineUser, target: string, type: number): void {
  const user = { id: userId, name: nickname, groupID: userId, groupName: '' }
  OMessageService.sendMessage(JSON.stringify({ type, user, time: wholeSecond(), message: '' }), target).catch(
    (error) => console.warn(`${target} gets no answer: ${error}`),
  )
}

/**
 * A message outside a group is filed under its sender, whatever groupID it carries: one from cy
 * that names bo's talk still lands with cy.
 */
const talkOf = (envelope: Letter['envelope']) =>
  isGroupMsg(envelope) ? envelope.user.groupID : envelope.user.id

interface Effect {
  records: ChatRecord[]
  invitation?: CoworkInvitation
  tell?: () => void
}

/** What a letter changes in the history, and how its reader hears of it. */
function effectOf(userId: string, envelope: Letter['envelope'], { isKept, isTold, ends }: Outcome): Effect {
  const { page } = openChat
  const { type, user } = envelope
  const talkId = talkOf(envelope)
  const isOpen = page?.targetId === talkId
  if (ends) {
    const { Friends, Application } = words()
    const reason =
      ends === 'removed' ? user.name + Friends.SYS_MSG_REMOVED_FROM_GROUP : Application.GROUP_ENDED
    // Runs after the store has changed. When the group was disbanded, the page stays open and
    // shows the reason; only a removed user's chat is closed.
    const tell = () => {
      if (!isOpen) return
      page.onEnd(reason)
      if (ends === 'removed') closeChat(reason)
    }
    return { records: [{ operate: 'del', userId, talkId }], tell }
  }
  if (!isKept) return { records: [] }
  const isRequest = type === MsgConstant.MSG_ADD_FRIEND
  // A copy, so the envelope itself stays as it came. It counts as read at once when its
  // conversation is open.
  const kept = { ...envelope, unReadMsg: !isOpen, ...(isRequest && { consumed: false }) }
  return {
    records: [{ ...recordOf(kept), operate: 'add', userId, talkId, msgId: 0 }],
    invitation: invitationIn(envelope, userId, talkId),
    tell() {
      // An open conversation needs no spot, as it gets the message through onReceive. A new group
      // name concerns the page whichever conversation it shows.
      if (isTold && !isOpen) page?.showInformSpot(true)
      if (type === MsgConstant.MSG_MODIFY_GROUP_NAME) page?.onFriendListChanged()
    },
  }
}

function invitationIn(
  { message, user, time }: Letter['envelope'],
  userId: string,
  talkId: string,
): CoworkInvitation | undefined {
  if (!isInvitation(message)) return undefined
  const { module, mapName, coworkId } = message
  return { userId, module, mapName, coworkId, user, time, talkId }
}

/**
 * A plain text has no type field, so it simply counts as no invitation.
 */
const isInvitation = (message: unknown): message is InvitationContent =>
  (message as { type?: number }).type === MsgConstant.MSG_INVITE_COWORK

function closeChat(reason: string): void {
  // A map beside it stays open: it may hold changes.
  if (!GLOBAL.coworkMode) NavigationService.goBack('CoworkTabs')
  Toast.show(reason)
}
