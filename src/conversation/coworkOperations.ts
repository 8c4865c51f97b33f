import { OMap, OMessageService } from '@/bridge/EngineBridge'
import { getLanguage } from '@/language'
import { addInvite, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { Toast } from '@/utils/toast'
import { CoworkSession, type Place } from './CoworkSession'
import { me } from './currentUser'
import { FriendListStore } from './FriendListStore'
import { getMsgId, storeMessage } from './histories'
import { isGroupId, makerOf } from './ids'
import type { ChatEnvelope, CoworkEnvelope, Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { openChat } from './openChat'
import { reportObjects, stopReporting } from './ownObjects'
import { sendLocationAgain, startSendLocation, stopSendLocation } from './ownPosition'
import { _sendMessage } from './sendMessage'
import { sendToCowork } from './sendToCowork'

const words = () => getLanguage(GLOBAL.language).Friends
const person = (): Person => ({ id: me().userId, name: me().nickname })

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
    begin(coworkId, talkId)
    if (!(await _sendMessage(JSON.stringify(invitation), talkId))) throw new Error('Nobody was invited')
  } catch (error) {
    await end()
    throw error
  }
  startSendLocation()
  const msgId = getMsgId(talkId)
  storeMessage(invitation, talkId, msgId)
  if (openChat.page?.targetId === talkId) openChat.page.onReceive(msgId)
  void store.dispatch(addInvite({ userId: self.id, module, mapName, coworkId, time, talkId, user }))
}

/** True when this device takes part now. */
export async function joinCowork(coworkId: string, talkId: string): Promise<boolean> {
  if (CoworkSession.coworkId === coworkId) return true
  // It lasts as long as its maker takes part.
  if (!(await MessageQueueAdmin.checkBinding(makerOf(coworkId), coworkId))) {
    // This device receives, so whoever can't even say that knows nothing of others either.
    const isKnown = await MessageQueueAdmin.getConsumer(me().userId)
    Toast.show(isKnown ? words().COWORK_IS_END : words().COWORK_JOIN_FAIL)
    return false
  }
  try {
    if (CoworkSession.coworkId) await leaveCowork()
    // Whoever answers the notice of joining must already reach this device.
    await bind(coworkId)
    begin(coworkId, talkId)
    if (!(await sendToCowork({ type: MsgConstant.MSG_JOIN_COWORK }))) throw new Error('Nobody heard of it')
    return true
  } catch (error) {
    console.warn(`The cowork can't be joined: ${error}`)
    await end()
    Toast.show(words().COWORK_JOIN_FAIL)
    return false
  }
}

export async function leaveCowork(): Promise<void> {
  if (!CoworkSession.coworkId) return
  // Whoever has just been logged out has nobody left to tell.
  await sendToCowork({ type: MsgConstant.MSG_LEAVE_COWORK }).catch(() => false)
  await end()
}

/** Ends one that was running when the application ended, or that could not be left for want of a network. */
export async function _closeCowork(): Promise<void> {
  const left = await CoworkSession.storedId()
  if (CoworkSession.coworkId || !left) return
  if (await unbind(left)) CoworkSession.reset()
}

/** What arrives from the cowork that this device takes part in. The gateway has proved who sent it. */
export async function handleCowork({ user, message, ...envelope }: CoworkEnvelope): Promise<void> {
  const { coworkId } = CoworkSession
  if (!coworkId) return
  const maker = makerOf(coworkId)
  if (user.groupID === maker && user.id === maker) {
    const { type, members } = message as { type: number; members?: Person[] }
    if (type === MsgConstant.MSG_COWORK_LIST)
      for (const member of members ?? []) CoworkSession.addMember(member)
  }
  if (user.groupID !== coworkId) return
  switch (message.type) {
    case MsgConstant.MSG_JOIN_COWORK:
      CoworkSession.addMember(user)
      sendLocationAgain()
      if (maker === me().userId) await sendMembers(user.id)
      break
    case MsgConstant.MSG_LEAVE_COWORK:
      break
    case MsgConstant.MSG_COWORK_GPS:
      await showMember(user, message as unknown as Place)
      break
    default:
      if (isNews(user.id, message)) CoworkSession.pushMessage({ ...envelope, user, message })
  }
}

async function sendMembers(to: string): Promise<void> {
  const members = CoworkSession.members.map(({ id, name }) => ({ id, name }))
  await sendToCowork({ type: MsgConstant.MSG_COWORK_LIST, members }, to)
}

async function showMember({ id }: Person, { longitude, latitude }: Place): Promise<void> {
  const isPlace = Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90
  if (!isPlace) return
  await CoworkSession.setPlace(id, { longitude, latitude })
  if (!CoworkSession.members.some((member) => member.id === id)) return
  await OMap.addUserTrack(longitude, latitude, id)
}

const objectNews: readonly number[] = [
  MsgConstant.MSG_COWORK_ADD,
  MsgConstant.MSG_COWORK_UPDATE,
  MsgConstant.MSG_COWORK_DELETE,
]

/** Whoever has drawn an object adds it as their own. */
function isNews(sender: string, message: CoworkEnvelope['message']): boolean {
  const { type, layerPath, id, geoUserID } = message
  const isWhole = typeof layerPath === 'string' && Number.isSafeInteger(id) && typeof geoUserID === 'string'
  return isWhole && objectNews.includes(type) && (type !== MsgConstant.MSG_COWORK_ADD || geoUserID === sender)
}

function begin(coworkId: string, talkId: string): void {
  CoworkSession.setId(coworkId)
  CoworkSession.setTalkId(talkId)
  CoworkSession.addMember(person())
  reportObjects()
}

/** Everything on this device is as before the cowork, also without a network: then the broker hears of it later. */
async function end(): Promise<void> {
  const { coworkId } = CoworkSession
  stopSendLocation()
  stopReporting()
  CoworkSession.reset()
  await Promise.all([OMap.removeUserCallout(), OMap.clearUserTrack()]).catch(() => {})
  if (coworkId && !(await unbind(coworkId)) && !CoworkSession.coworkId) CoworkSession.keepId(coworkId)
}

async function bind(coworkId: string): Promise<void> {
  if (!(await OMessageService.declareSession([person()], coworkId))) throw new Error('The broker refuses it')
}

/** False when the broker can't be told now. */
async function unbind(coworkId: string): Promise<boolean> {
  try {
    await OMessageService.exitSession(me().userId, coworkId)
    return true
  } catch {
    return false
  }
}
