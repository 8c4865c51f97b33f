import { OMap, OMessageService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { createQueue } from '@/platform/queue'
import { addInvite, store } from '@/store'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { Toast } from '@/utils/toast'
import { showOutcome, whyFailed } from '@/utils/whyFailed'
import { CoworkSession, type Place } from './CoworkSession'
import { me } from './currentUser'
import { DrawnObjects } from './DrawnObjects'
import { drawnSoFar, forgetDrawnBefore, inLetters, takeDrawn } from './drawnBefore'
import { FriendListStore } from './FriendListStore'
import { isNews, type News } from './GeometryNews'
import { getMsgId, storeMessage } from './histories'
import { isGroupId, makerOf } from './ids'
import { keptNews, openNews } from './keptNews'
import type { ChatEnvelope, CoworkEnvelope, Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { openChat } from './openChat'
import { forgetLeaving, oweLeaving, oweLetter, sendOwed } from './owedToCowork'
import { reportObjects, stopReporting } from './ownObjects'
import { sendLocationAgain, startSendLocation, stopSendLocation } from './ownPosition'
import { _sendMessage } from './sendMessage'
import { sendToCowork } from './sendToCowork'

const person = (): Person => ({ id: me().userId, name: me().nickname })

/** What arrives, and the end of it: whatever came before is heard first. */
const inTurn = createQueue()

/** Begins a cowork on the open map and invites a friend or a group to it. Throws when the invitation didn't go out. */
export async function sendCoworkInvitation(talkId: string, module: string, mapName: string): Promise<void> {
  const self = person()
  const time = Date.now()
  const coworkId = `Group_Cowork_${time}_${self.id}`
  const isGroup = isGroupId(talkId)
  const user = {
    ...self,
    groupID: isGroup ? talkId : self.id,
    groupName: (isGroup && FriendListStore.getGroup(talkId)?.groupName) || '',
  }
  const invitation: ChatEnvelope = {
    type: isGroup ? MsgConstant.MSG_GROUP : MsgConstant.MSG_SINGLE,
    time,
    user,
    message: { type: MsgConstant.MSG_INVITE_COWORK, module, mapName, coworkId },
  }
  try {
    await bind(coworkId)
    await begin(coworkId, talkId)
    if (!(await _sendMessage(JSON.stringify(invitation), talkId))) throw new Error('Nobody was invited')
  } catch (error) {
    await end(coworkId)
    throw error
  }
  startSendLocation()
  const msgId = getMsgId(talkId)
  storeMessage(invitation, talkId, msgId)
  if (openChat.page?.targetId === talkId) openChat.page.onReceive(msgId)
  void store.dispatch(addInvite({ userId: self.id, module, mapName, coworkId, time, talkId, user }))
}

/** The others of a conversation. */
function peopleOf(talkId: string): string[] {
  const people = isGroupId(talkId) ? (FriendListStore.getGroup(talkId)?.members ?? []) : [{ id: talkId }]
  return people.map(({ id }) => id).filter((id) => id !== me().userId)
}

/**
 * Whether this user could join it now; if not, the user hears why. It lasts as long as its maker takes part, who comes back to
 * whoever goes on.
 */
export const isCoworkOpen = async (coworkId: string, talkId: string): Promise<boolean> =>
  (await stateOf(coworkId, talkId)) === 'open'

async function stateOf(coworkId: string, talkId: string): Promise<'open' | 'over' | 'unknown'> {
  const maker = makerOf(coworkId)
  const awaited = maker === me().userId ? peopleOf(talkId) : [maker]
  const takePart = awaited.map((id) => MessageQueueAdmin.checkBinding(id, coworkId))
  if ((await Promise.all(takePart)).includes(true)) return 'open'
  // This device receives, so whoever can't even say that knows nothing of others either.
  const isKnown = await MessageQueueAdmin.getConsumer(me().userId)
  Toast.show(isKnown ? words().Friends.COWORK_IS_END : words().Friends.COWORK_JOIN_FAIL)
  return isKnown ? 'over' : 'unknown'
}

/** Whoever taps an invitation twice joins once. */
const joining = createQueue()

/** True when this device takes part now, or the map can still get what others did there before it was over. */
export const joinCowork = (coworkId: string, talkId: string): Promise<boolean> =>
  joining(() => join(coworkId, talkId))

async function join(coworkId: string, talkId: string): Promise<boolean> {
  if (CoworkSession.coworkId === coworkId) return true
  const state = await stateOf(coworkId, talkId)
  if (state === 'over') return offerLeft(coworkId, talkId)
  if (state !== 'open') return false
  try {
    await leaveCowork()
    // Whoever comes back is told what the others know, so they have to know all that was done here before.
    await _closeCowork()
    // Whoever answers the notice of joining must already reach this device.
    await bind(coworkId)
    const known = await begin(coworkId, talkId)
    if (!(await sendToCowork({ type: MsgConstant.MSG_JOIN_COWORK }))) throw new Error('Nobody heard of it')
    // Others may have come meanwhile, and those who knew it may have gone.
    if (known.length > 0) await tellDrawn(known)
    return true
  } catch (error) {
    console.warn(`The cowork can't be joined: ${error}`)
    await end(coworkId)
    showOutcome(words().Friends.COWORK_JOIN_FAIL, whyFailed(error))
    return false
  }
}

/** The page of this device has ended before its user took or left what others had done. */
async function offerLeft(coworkId: string, talkId: string): Promise<boolean> {
  const open = await openNews(coworkId, me().userId).catch(() => [])
  const left = open.filter(({ user }) => isAwaited(user.id, coworkId, talkId))
  if (left.length === 0) return false
  await leaveCowork()
  reportObjects()
  for (const news of left) {
    CoworkSession.addMember(news.user)
    CoworkSession.pushMessage(news)
  }
  return true
}

/** On this device it is over at once. The broker hears of it when there is a way, after all that was done on the map. */
export async function leaveCowork(): Promise<void> {
  const { coworkId } = CoworkSession
  if (coworkId) sayGoodbye()
  await (coworkId ? end(coworkId) : forget())
}

/** Whoever has just been logged out has nobody left to tell. */
const sayGoodbye = () => void sendToCowork({ type: MsgConstant.MSG_LEAVE_COWORK }).catch(() => false)

/**
 * Somebody has left a conversation or was sent away: what its people do on a map isn't for them any more, nor the reverse. What
 * they did before can still be taken over while the map is open.
 */
export async function leaveCoworkOf(talkId: string): Promise<void> {
  const isMeant = () => CoworkSession.coworkId !== '' && CoworkSession.talkId === talkId
  if (!isMeant()) return
  await inTurn(async () => {
    if (!isMeant()) return
    Toast.show(words().Friends.COWORK_IS_END)
    // Some of it may just be on its way to the map.
    await takeDrawn([])
    await CoworkSession.inTurn(() => {})
    await (CoworkSession.hasNews ? leaveWithNews() : leaveCowork())
  })
}

async function leaveWithNews(): Promise<void> {
  const { coworkId } = CoworkSession
  const { userId } = me()
  sayGoodbye()
  stopSendLocation()
  CoworkSession.end()
  await oweLeaving(userId, coworkId)
  void sendOwed()
  await clearMap()
  await CoworkSession.showAll()
}

/** Sends what a former page still owed, and ends the cowork that was running when it ended. */
export async function _closeCowork(): Promise<void> {
  const left = await CoworkSession.left()
  if (left && !CoworkSession.coworkId) {
    // Somebody else may be at work by now.
    await oweLeaving(left.userId ?? me().userId, left.coworkId)
    CoworkSession.keepId('')
  }
  await sendOwed()
}

/** What somebody who has come is told. Older versions only name the members. */
interface Welcome {
  members?: Person[]
  drawn?: CoworkEnvelope[]
  coworkId?: string
}

/** Whose word counts for a cowork: its maker's, and that of the people whom it was begun with. */
const isAwaited = (id: string, coworkId: string, talkId: string): boolean =>
  [makerOf(coworkId), ...peopleOf(talkId)].includes(id)

/** What arrives from the cowork that this device takes part in. The gateway has proved who sent it. */
export const handleCowork = (envelope: CoworkEnvelope): Promise<void> => inTurn(() => handle(envelope))

async function handle(envelope: CoworkEnvelope): Promise<void> {
  const { user, message, time } = envelope
  const { coworkId } = CoworkSession
  if (!coworkId) return
  const isExpected = isAwaited(user.id, coworkId, CoworkSession.talkId)
  const isForAll = user.groupID === coworkId
  const isWelcome = isExpected && user.groupID === user.id
  if (message.type === MsgConstant.MSG_COWORK_LIST && (isWelcome || isForAll)) {
    const { members = [], drawn = [], coworkId: meant = coworkId } = message as unknown as Welcome
    // It may have waited since another cowork of the same maker.
    if (meant !== coworkId) return
    for (const member of members) CoworkSession.addMember(member)
    await takeDrawn(drawn)
  }
  if (!isForAll) return
  // Whoever was there before may have gone before naming anybody.
  if (isExpected) CoworkSession.addMember(user)
  DrawnObjects.setClock(time)
  switch (message.type) {
    case MsgConstant.MSG_JOIN_COWORK:
      CoworkSession.addMember(user)
      sendLocationAgain()
      await tellDrawn(drawnSoFar(), user.id)
      break
    case MsgConstant.MSG_LEAVE_COWORK:
      break
    case MsgConstant.MSG_COWORK_GPS:
      await showMember(user, message as unknown as Place)
      break
    default:
      if (isNews(envelope)) hear(envelope)
  }
}

function hear(news: News): void {
  // Older versions don't say when it was done.
  const edited = news.message.edited ?? DrawnObjects.moment()
  const dated = { ...news, message: { ...news.message, edited } }
  if (DrawnObjects.hear(dated)) CoworkSession.pushMessage(dated)
}

/**
 * Says who is there and what became of each object so far: to somebody who has come or, without `to`, to all. Everybody does
 * so, for nobody knows who else still can: devices sleep, and pages end without a word.
 */
async function tellDrawn(news: readonly News[], to?: string): Promise<void> {
  const { coworkId } = CoworkSession
  const members = CoworkSession.members.map(({ id, name }) => ({ id, name }))
  for (const drawn of inLetters(news)) {
    const message = { type: MsgConstant.MSG_COWORK_LIST, coworkId, members, drawn }
    await oweLetter({ coworkId, message, time: Date.now(), to })
  }
}

async function showMember({ id }: Person, { longitude, latitude }: Place): Promise<void> {
  const isPlace = Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90
  if (!isPlace) return
  await CoworkSession.setPlace(id, { longitude, latitude })
  if (!CoworkSession.members.some((member) => member.id === id)) return
  await OMap.addUserTrack(longitude, latitude, id)
}

/** Answers what this device knows of the cowork from before. */
async function begin(coworkId: string, talkId: string): Promise<News[]> {
  const known = await keptNews(coworkId).catch(() => [])
  CoworkSession.setId(coworkId)
  CoworkSession.setTalkId(talkId)
  CoworkSession.addMember(person())
  reportObjects()
  await takeDrawn(known)
  return known
}

/** Everything on this device is as before the cowork, also without a network: then the broker hears of it later. */
async function end(coworkId: string): Promise<void> {
  const { userId } = me()
  stopSendLocation()
  await stopReporting()
  await oweLeaving(userId, coworkId)
  void sendOwed()
  await forget()
}

async function forget(): Promise<void> {
  await stopReporting()
  forgetDrawnBefore()
  CoworkSession.reset()
  await clearMap()
}

/** Nobody is shown there any more. */
async function clearMap(): Promise<void> {
  await Promise.all([OMap.removeUserCallout(), OMap.clearUserTrack()]).catch(() => {})
}

async function bind(coworkId: string): Promise<void> {
  await forgetLeaving(coworkId)
  if (!(await OMessageService.declareSession([person()], coworkId))) throw new Error('The broker refuses it')
}
