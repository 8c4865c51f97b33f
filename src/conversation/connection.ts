import { OMessageService } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { appState } from '@/platform/appState'
import { http } from '@/platform/http'
import { network } from '@/platform/network'
import { createQueue } from '@/platform/queue'
import { logOut, setConsumer, store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { Toast } from '@/utils/toast'
import { _closeCowork, leaveCowork } from './coworkOperations'
import { type OnlineUser, onlineUser } from './currentUser'
import { FriendListStore } from './FriendListStore'
import { bringBackGroups } from './groups'
import { wholeSecond } from './ids'
import { createInbox } from './inbox'
import { MsgConstant } from './MsgConstant'
import { messageService } from './messageService'
import { sendOwed } from './owedToCowork'
import { PushNotifications } from './PushNotifications'
import { addFileListener } from './transfers'
import { untilFree } from './untilFree'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Where the message service is met. */
    MSG_IP?: string
    /** What paths on this device begin with. */
    homePath?: string
  }
}

/** Milliseconds between two looks whether this device still gets the account's messages. */
const pause = 60_000
/** Milliseconds until the second try to connect; each further one takes twice as long, up to the usual look. */
const firstTry = 3000

let user: OnlineUser | undefined
/** Whose letters come in, or would if there was a way. */
let connectedAs: string | undefined
let isConnected = false
/** The account has just logged in on this device, which takes it from any other. */
let isNewHere = false
let loginTime: number | undefined
/** Who leaves this device as soon as nothing is under way on it. Nothing connects them any more. */
let leaving: OnlineUser | undefined
let hasFailed = false
let nextTry = firstTry
let again: ReturnType<typeof setTimeout> | undefined
let connecting: Promise<void> | undefined
let reaching: Promise<void> | undefined
const inTurn = createQueue()
/** Takes what the broker delivers. */
export const inbox = createInbox((time) => {
  if (time !== loginTime) void _logout()
})

/** Where the servers of the chat are. Only accounts that are logged in hear of it: false for the others. */
async function readSettings(): Promise<boolean> {
  const { url = '' } = store.getState().appConfig.infoServer ?? {}
  const answer = await http.send(url, { withSession: true })
  if (answer.status === 401) return false
  if (!answer.ok) throw new Error(`${url} answers ${answer.status}`)
  const { MSG_IP, FILE_UPLOAD_SERVER_URL, FILE_DOWNLOAD_SERVER_URL } = await answer.json()
  Object.assign(GLOBAL, { MSG_IP, FILE_UPLOAD_SERVER_URL, FILE_DOWNLOAD_SERVER_URL })
  return true
}

/** False: another device has the account now. */
async function receive(userId: string): Promise<boolean> {
  const begin = () => OMessageService.startReceiveMessage(userId, { callback: inbox._enqueueMessage })
  if (await begin()) return true
  // A dead spot looks the same, and logs nobody out.
  if (!(await MessageQueueAdmin.getConsumer(userId))) throw new Error('Nobody can say who receives')
  if (!isNewHere) return false
  loginTime = wholeSecond()
  const letter = { type: MsgConstant.MSG_LOGOUT, user: {}, time: loginTime, message: '' }
  // Straight to the service: this is part of connecting.
  await OMessageService.sendMessage(JSON.stringify(letter), userId).catch(() => false)
  // The other device leaves by itself when it reads that; one that sleeps is shown out.
  for (let tries = 0; tries < 10; tries++) {
    await new Promise((resolve) => setTimeout(resolve, 300))
    if (await begin()) return true
  }
  await MessageQueueAdmin.closeConnection(userId)
  return begin()
}

/** What a service that goes on with an older copy of its data no longer knows. */
function remind(userId: string): void {
  PushNotifications.setAlias(userId).catch((error) => console.warn(`No notices while closed: ${error}`))
  bringBackGroups(userId).catch((error) => console.warn(`Some groups may take no letters: ${error}`))
}

async function connect({ userId }: OnlineUser): Promise<void> {
  if (!(await readSettings())) return disconnect()
  connectedAs = userId
  if (!(await OMessageService.connectService(GLOBAL.MSG_IP, '', '', '', '', userId)))
    throw new Error('The message service is not to be reached')
  // Until it is known who is a friend, friends would be turned away like strangers.
  if (!(await FriendListStore.syncOnlineFriendList())) throw new Error('Nobody knows who is a friend')
  if (!(await receive(userId))) return void _logout()
  isConnected = true
  isNewHere = false
  hasFailed = false
  nextTry = firstTry
  // The account may have had no session before.
  remind(userId)
  await store.dispatch(setConsumer(await MessageQueueAdmin.getConsumer(userId)))
  _closeCowork().catch((error) => console.warn(`A former cowork may go on: ${error}`))
}

export async function disconnect(): Promise<void> {
  isConnected = false
  connectedAs = undefined
  await OMessageService.stopReceiveMessage()
  await OMessageService.disconnectionService()
}

/** Begins anew for the account at work. Several wishes at the same time are one. */
export function restart(): Promise<void> {
  connecting ??= inTurn(async () => {
    connecting = undefined
    isConnected = false
    clearTimeout(again)
    // What is on its way for the same account comes along.
    const next = network.isReachable() && user !== leaving ? user : undefined
    if (!next || next.userId !== connectedAs) await disconnect()
    if (!next) return
    await connect(next).catch(async (error) => {
      console.warn(`No connection to the message service: ${error}`)
      await disconnect()
      again = setTimeout(reach, nextTry)
      nextTry = Math.min(nextTry * 2, pause)
      // It is tried again and again, but said once.
      if (!hasFailed) Toast.show(words().Friends.MSG_SERVICE_FAILED)
      hasFailed = true
    })
  })
  return connecting
}

async function check(): Promise<void> {
  // One that is just connecting needs no second connection.
  await inTurn(async () => {})
  if (!user) return
  const consumer = isConnected && (await MessageQueueAdmin.getConsumer(user.userId))
  if (!consumer || consumer !== store.getState().chat.consumer) await restart()
  else remind(user.userId)
}

/** For somebody who doesn't want to wait for the next look. Whoever asks first goes on first, so letters keep their order. */
export async function reach(): Promise<void> {
  if (isConnected && !reaching) return
  // One that is just connecting needs no second connection.
  reaching ??= inTurn(async () => {})
    .then(() => (user && !isConnected ? restart() : undefined))
    .finally(() => {
      reaching = undefined
    })
  await reaching
}

function followUser(): void {
  const next = onlineUser()
  // Whoever logs in anew instead of leaving stays.
  if (next === user || (next?.userId === user?.userId && user !== leaving)) return
  user = next
  isNewHere = true
  void PushNotifications.init(next?.userId)
  FriendListStore.initLocalFriendList(next ?? {})
  void restart()
}

/** The service knows the account again, so it may let it in now. */
export const onUserLoggedin = (): Promise<void> => check()

/** Milliseconds. Whoever walks with the device in a hand doesn't look at it all the time. */
const noticeTime = 20_000

/** Takes the account off this device and says why. Whoever is in the middle of something finishes that first. */
export async function _logout(reason = words().Friends.SYS_LOGIN_ON_OTHER_DEVICE): Promise<void> {
  const leaver = user
  if (!leaver || leaving === leaver) return
  leaving = leaver
  try {
    await untilFree(() => {
      void restart()
      Toast.show(`${reason}\n${words().Application.LOGOUT_WAITS}`, { duration: noticeTime })
    })
    if (user !== leaver) return
    GLOBAL.coworkMode = false
    leaveCowork().catch((error) => console.warn(`The others don't know that this one has left: ${error}`))
    await store.dispatch(logOut())
    Toast.show(reason, { duration: noticeTime })
  } finally {
    if (leaving === leaver) leaving = undefined
  }
}

/** Learns anew where the servers are. Without an answer they are where they were. */
export const initServerInfo = (): Promise<void> =>
  readSettings().then(
    () => {},
    (error) => console.warn(`Nobody says where the servers are: ${error}`),
  )

const look = () => void check().catch((error) => console.warn(`Nobody can say who receives: ${error}`))
let looking: ReturnType<typeof setInterval> | undefined

/** Sees from now on that this device still gets the account's messages. */
export function startCheckAvailability(): void {
  endCheckAvailability()
  looking = setInterval(look, pause)
}
export const endCheckAvailability = () => clearInterval(looking)

export function handleStateChange(state: 'active' | 'background' | 'inactive'): void {
  if (state === 'active') look()
}

/** A connection that was there before mends itself. */
export function handleNetworkState(isReachable: boolean): void {
  if (isReachable) void reach().then(sendOwed)
}

/** Keeps the account at work connected from now on, whatever page shows. */
export function startConversation(): void {
  addFileListener()
  void FileTools.getHomeDirectory().then((home) => {
    GLOBAL.homePath = home
  })
  messageService.reach = reach
  followUser()
  // The last page may have ended before its logout was through.
  if (!user) void PushNotifications.init()
  isNewHere = false
  store.subscribe(followUser)
  startCheckAvailability()
  appState.onChange((isActive) => handleStateChange(isActive ? 'active' : 'background'))
  network.onChange(handleNetworkState)
}
