import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { createListeners } from '@/platform/listeners'
import { createQueue } from '@/platform/queue'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { setCoworkNewMessage, store } from '@/store'
import { Toast } from '@/utils/toast'
import { showOutcome, whyFailed } from '@/utils/whyFailed'
import { onlineUser } from './currentUser'
import { DrawnObjects } from './DrawnObjects'
import type { GeometryNews, News } from './GeometryNews'
import type { Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

export interface CoworkMember extends Person {
  /** Whether this member's track is wanted on the map. */
  show: boolean
}

export interface Place {
  longitude: number
  latitude: number
}

export type CoworkMessage = News & {
  /** Its place in the list. */
  messageID: number
  /** It was applied or ignored. */
  consume: boolean
}

/** A cowork, and the account that takes part in it. */
interface Left {
  coworkId: string
  userId?: string
}

const records = browserKeyValueStore('state')
const key = 'COWORKID'

const { MSG_COWORK_ADD, MSG_COWORK_UPDATE, MSG_COWORK_DELETE } = MsgConstant
/** Told by how many the news have grown; 0 begins anew. */
let count = (change: number): void => void store.dispatch(setCoworkNewMessage(change))

const nothing = {
  coworkId: '',
  talkId: '',
  members: [] as readonly CoworkMember[],
  messages: [] as readonly CoworkMessage[],
  waiting: [] as readonly News[],
  isRealTime: true,
}
let now = nothing
/** Where members were heard of last. */
const places = new Map<string, Place>()
const listeners = createListeners()

function set(change: Partial<typeof nothing>): void {
  now = { ...now, ...change }
  listeners.tell()
}

/** The cowork that this device takes part in: who works on the map, and what they have drawn. */
export const CoworkSession = {
  /** Empty while there is none. */
  get coworkId() {
    return now.coworkId
  },
  /** The conversation that it was started or joined from. */
  get talkId() {
    return now.talkId
  },
  get members() {
    return now.members
  },
  get messages() {
    return now.messages
  },
  /** Whether members have done something that is neither on this map nor ignored. */
  get hasNews() {
    return now.waiting.length > 0 || now.messages.some(({ consume }) => !consume)
  },
  /** Whether members and what they draw are shown as it happens. */
  get isRealTime() {
    return now.isRealTime
  },
  /** What members did comes onto the map, and what this user did is read from it, one after the other: neither mixes up the other. */
  inTurn: createQueue(),
  onChange: listeners.add,

  setNewMsgHandle(handle: typeof count): void {
    count = handle
  },
  reset(): void {
    // Without one, what stands there is what a former page hasn't left yet.
    if (now.coworkId) CoworkSession.keepId('')
    places.clear()
    DrawnObjects.forget()
    set(nothing)
    count(0)
  },
  /** Nobody hears this device any more, nor the reverse. What others did before stays in the list until the map closes. */
  end(): void {
    places.clear()
    set({ coworkId: '', talkId: '', isRealTime: true })
    CoworkSession.keepId('')
    list()
    // Nobody will ever say that these belong to it.
    set({ waiting: [] })
  },
  setId(coworkId: string): void {
    set({ coworkId })
    CoworkSession.keepId(coworkId)
  },
  /** What is still to be left when the application begins anew. */
  keepId: (coworkId: string): void =>
    void records.set(key, coworkId && ({ coworkId, userId: onlineUser()?.userId } satisfies Left)),
  /** The cowork that this device had not left when the application ended, or could not. */
  async left(): Promise<Left | undefined> {
    const left = (await records.get<Left | string>(key)) || undefined
    // Earlier versions kept the id alone.
    return typeof left === 'string' ? { coworkId: left } : left
  },
  setTalkId(talkId: string): void {
    set({ talkId })
  },
  addMember({ id, name }: Person): void {
    if (now.members.some((member) => member.id === id)) return
    set({ members: [...now.members, { id, name, show: true }] })
    list()
    void signPlace(id).catch(ignore)
  },

  async setIsRealTime(isRealTime: boolean): Promise<void> {
    set({ isRealTime })
    if (!isRealTime) return CoworkSession.hideAll()
    await CoworkSession.showAll()
    list()
  },
  async hideAll(): Promise<void> {
    await OMap.removeUserCallout()
    for (const { id } of now.members) await OMap.hideUserTrack(id)
  },
  /** What can't be shown keeps nothing else from the map. */
  async showAll(): Promise<void> {
    for (const { id, show } of now.members) {
      await (show ? OMap.showUserTrack(id) : OMap.hideUserTrack(id)).catch(ignore)
      await signPlace(id).catch(ignore)
    }
    for (const message of now.messages) if (!message.consume) await callOut(message)
  },
  isUserShow: (id: string): boolean => now.members.find((member) => member.id === id)?.show ?? false,
  /** Where somebody is now. The map says it once they are known to be a member. */
  async setPlace(id: string, place: Place): Promise<void> {
    places.set(id, place)
    await signPlace(id)
  },
  async showUserTrack(id: string): Promise<void> {
    setShown(id, true)
    if (!now.isRealTime) return
    await OMap.showUserTrack(id)
    await signPlace(id)
  },
  async hideUserTrack(id: string): Promise<void> {
    setShown(id, false)
    await OMap.removeLocationCallout(id)
    await OMap.hideUserTrack(id)
  },

  pushMessage(news: News): void {
    set({ waiting: [...now.waiting, news] })
    list()
  },
  /** Lists what has waited until its sender was known. */
  addNewMessage: () => list(),
  consumeMessage(messageID: number): void {
    if (now.messages[messageID]?.consume !== false) return
    const messages = now.messages.map((each) =>
      each.messageID === messageID ? { ...each, consume: true } : each,
    )
    set({ messages })
    DrawnObjects.settle(now.messages[messageID]!)
    count(-1)
    OMap.removeMessageCallout(messageID).catch(ignore)
  },
  /** The map shows what somebody, or this user, did to an object: what others did to it before that is settled. */
  show(news: News): void {
    DrawnObjects.show(news)
    for (const message of now.messages)
      if (!message.consume && DrawnObjects.isOutdated(message))
        CoworkSession.consumeMessage(message.messageID)
  },

  /** Puts the object of a message on the map. One that is there already gets the new shape. True when the map has changed. */
  async add(messageID: number, warn = true): Promise<boolean> {
    const { type } = listed(messageID).message
    if (type !== MSG_COWORK_DELETE)
      return apply(messageID, warn, addObject, words().Application.COWORK_NO_LAYER)
    if (warn) Toast.show(words().Friends.ADD_DELETE_ERROR)
    return false
  },
  /** Does to the object of a message what the member did to it. True when the map has changed. */
  async update(messageID: number, warn = true): Promise<boolean> {
    const news = listed(messageID)
    const { type } = news.message
    // Whoever changes what somebody else has just deleted wants it back.
    if (type === MSG_COWORK_ADD || (type === MSG_COWORK_UPDATE && DrawnObjects.isDeleted(news)))
      return CoworkSession.add(messageID, warn)
    if (type === MSG_COWORK_UPDATE)
      return apply(messageID, warn, updateObject, words().Friends.UPDATE_NOT_EXIST_OBJ)
    let isGone = false
    // One that this map never had is gone, too.
    const remove: Work = async (news) => {
      isGone = await OMap.removeUserGeometry(news.layerPath, news.id, news.geoUserID)
      return true
    }
    await apply(messageID, warn, remove, '')
    return isGone
  },
  async ignore(messageID: number): Promise<void> {
    CoworkSession.consumeMessage(messageID)
  },
}

type Work = (news: GeometryNews) => Promise<boolean>
const addObject: Work = ({ layerPath, id, geoUserID, geometry, geoType }) =>
  OMap.addUserGeometry(layerPath, id, geoUserID, geometry, geoType)
const updateObject: Work = ({ layerPath, id, geoUserID, geometry }) =>
  OMap.updateUserGeometry(layerPath, id, geoUserID, geometry)

const ignore = () => {}

/** What could not be done stays in the list, to be tried again. */
function apply(messageID: number, warn: boolean, work: Work, reason: string): Promise<boolean> {
  const news = listed(messageID)
  return CoworkSession.inTurn(async () => {
    if (DrawnObjects.isOutdated(news)) {
      CoworkSession.consumeMessage(messageID)
      if (warn) Toast.show(words().Application.COWORK_OVERTAKEN)
      return false
    }
    let why = ''
    const isDone = await work(news.message).catch((error: unknown) => {
      console.warn(`What a member drew can't be taken: ${error}`)
      why = whyFailed(error)
    })
    if (isDone) {
      CoworkSession.consumeMessage(messageID)
      CoworkSession.show(news)
    } else if (warn) showOutcome(isDone === undefined ? words().Application.COWORK_NOT_TAKEN : reason, why)
    return isDone ?? false
  })
}

function listed(messageID: number): CoworkMessage {
  const found = now.messages[messageID]
  if (!found) throw new Error(`There is no message ${messageID}`)
  return found
}

/** Says on the map where a member is, as long as that is wanted there. */
async function signPlace(id: string): Promise<void> {
  const place = places.get(id)
  const name = now.members.find((member) => member.id === id)?.name ?? ''
  if (!place || !now.isRealTime || !CoworkSession.isUserShow(id)) return
  const label = id === onlineUser()?.userId ? words().Friends.SELF : ''
  await OMap.addLocationCallout(place.longitude, place.latitude, name, id, label)
}

function setShown(id: string, isShown: boolean): void {
  set({ members: now.members.map((member) => (member.id === id ? { ...member, show: isShown } : member)) })
}

/** Lists what has come from members. Of somebody who isn't known yet it waits until the notice of joining is there. */
function list(): void {
  if (!now.isRealTime) return
  const isKnown = ({ user }: News) => now.members.some(({ id }) => id === user.id)
  const news = now.waiting.filter(isKnown).map((envelope, place): CoworkMessage => {
    // What this map has overtaken needs nobody's attention.
    const consume = DrawnObjects.isOutdated(envelope)
    return { ...envelope, consume, messageID: now.messages.length + place }
  })
  if (news.length === 0) return
  set({
    messages: [...now.messages, ...news],
    waiting: now.waiting.filter((envelope) => !isKnown(envelope)),
  })
  for (const message of news) {
    if (message.consume) continue
    count(1)
    void callOut(message)
  }
}

/** Marks the object on the map, when it is there. The message may be settled before the mark is. */
async function callOut({ messageID, user, message }: CoworkMessage): Promise<void> {
  const { layerPath, id, geoUserID } = message
  await OMap.addMessageCallout(layerPath, id, geoUserID, user.name, messageID).catch(ignore)
  if (now.messages[messageID]?.consume !== false) await OMap.removeMessageCallout(messageID).catch(ignore)
}
