import { EventConst, OMessageService, Refusal } from '@/bridge/EngineBridge'
import { type Subscription, subscribe } from '@/bridge/subscribe'
import { words } from '@/language'
import { cloneObj } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { showOutcome } from '@/utils/whyFailed'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { ChatMessageDispatcher } from './ChatMessageDispatcher'
import { me } from './currentUser'
import { getMsgByMsgId, type HistoryEntry } from './histories'
import type { ChatEnvelope, FileContent, FileRecord, MessageEnvelope } from './MessageEnvelope'
import { messageService } from './messageService'
import { openChat, type TransferProgress } from './openChat'
import { _sendMessage } from './sendMessage'

declare module '@/utils/GLOBAL' {
  interface Registry {
    FILE_UPLOAD_SERVER_URL?: string
    FILE_DOWNLOAD_SERVER_URL?: string
  }
}

export type FileEnvelope = Omit<ChatEnvelope, 'message'> & { message: FileContent }
type Done = (isDone: boolean) => void

/** Whose transfers are under way, by conversation and message: somebody else may be at work before they end. */
const underWay = new Map<string, string>()
const keyOf = (talkId: string, msgId: number) => `${talkId} ${msgId}`

async function transfer<Answer>(
  talkId: string,
  msgId: number,
  work: (userId: string) => Promise<Answer>,
): Promise<Answer> {
  const { userId } = me()
  underWay.set(keyOf(talkId, msgId), userId)
  try {
    return await work(userId)
  } finally {
    underWay.delete(keyOf(talkId, msgId))
  }
}

/**
 * Percent of a message's file that has come or gone. What broke off when the application ended counts for nothing: it begins
 * anew.
 */
export function progressOf(talkId: string, { msgId, originMsg }: HistoryEntry): number {
  const progress = (originMsg as FileEnvelope).message.message?.progress ?? 0
  return progress === 100 || underWay.has(keyOf(talkId, msgId)) ? progress : 0
}

/** Writes into the file record of a stored message. */
function keepOfFile(userId: string, talkId: string, msgId: number, change: Partial<FileRecord>): void {
  const originMsg = cloneObj(getMsgByMsgId(talkId, msgId, userId)?.originMsg) as FileEnvelope | undefined
  const record = originMsg?.message?.message
  // The conversation may have been deleted, and have begun anew.
  if (typeof record !== 'object' || !('fileName' in record)) return
  Object.assign(record, change)
  ChatMessageDispatcher.editMessage({ userId, talkId, msgId, editItem: { originMsg } })
}

/** Milliseconds. The relay keeps files for a month, and whoever gets one needs time to fetch it. */
const relayTime = 7 * 24 * 3_600_000

/** Answers what the way that a file takes calls it. */
type Upload = (userId: string) => Promise<{ queueName: string }>

async function sendBy(
  upload: Upload,
  envelope: FileEnvelope,
  path: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> {
  const send = async (userId: string) => {
    await messageService.reach()
    const { message, time } = envelope
    let { queueName } = message.message
    // On a bad line it may have got there although the letter about it didn't. The clock may have been set since.
    if (queueName && Math.abs(Date.now() - time) < relayTime)
      onReceiveProgress({ talkId, msgId, percentage: 100 })
    else {
      queueName = (await upload(userId)).queueName
      keepOfFile(userId, talkId, msgId, { queueName })
    }
    const named = { ...envelope, message: { ...message, message: { ...message.message, queueName } } }
    const { letterId } = getMsgByMsgId(talkId, msgId, userId) ?? {}
    return _sendMessage(JSON.stringify(named), talkId, false, undefined, letterId)
  }
  const isSent = await transfer(talkId, msgId, send).catch((error) => {
    console.warn(`${path} can't be sent: ${error}`)
    const reason = error instanceof Refusal ? whyNotOnline(error) : ''
    if (reason) showOutcome('', reason)
    return false
  })
  callback?.(isSent)
  return isSent
}

/** Gives a file to the relay, then tells the others that it is there. True once they have been told. */
export const sendFile = (
  envelope: FileEnvelope,
  path: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> => {
  const upload: Upload = (userId) =>
    OMessageService.sendFileWithThirdServer(GLOBAL.FILE_UPLOAD_SERVER_URL, path, userId, talkId, msgId)
  return sendBy(upload, envelope, path, talkId, msgId, callback)
}

/** The same through the broker of the letters. */
export const _sendFile = (
  envelope: FileEnvelope,
  path: string,
  fileName: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> => {
  const upload: Upload = (userID) => {
    const broker = JSON.stringify({ serverIP: GLOBAL.MSG_IP, userID })
    return OMessageService.sendFileWithMQ(broker, path, fileName, talkId, msgId)
  }
  return sendBy(upload, envelope, path, talkId, msgId, callback)
}

interface ShownMessage {
  _id: number
  originMsg: MessageEnvelope
}

/** Brings a file into a folder of the device, which is named in full, and answers whether all of it has come. */
type Download = (folder: string) => Promise<unknown>

async function receiveBy(
  download: Download,
  folder: string,
  fileName: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> {
  const filePath = `${folder}/${fileName}`
  const receive = async (userId: string) => {
    await messageService.reach()
    const home = await FileTools.getHomeDirectory()
    const isThere = (await download(home + folder)) === true
    if (isThere) keepOfFile(userId, talkId, msgId, { filePath })
    else await FileTools.deleteFile(home + filePath)
    return isThere ? 'RECEIVE_SUCCESS' : 'RECEIVE_FAIL_EXPIRE'
  }
  const outcome = await transfer(talkId, msgId, receive).catch((error) => {
    console.warn(`${fileName} can't be received: ${error}`)
    return 'RECEIVE_FAIL_NETWORK' as const
  })
  Toast.show(words().Friends[outcome])
  const isThere = outcome === 'RECEIVE_SUCCESS'
  callback?.(isThere)
  return isThere
}

/** Fetches the file of a message into a folder, from the home directory on. */
export const receiveFile = (
  { _id: msgId, originMsg }: ShownMessage,
  folder: string,
  fileName: string,
  talkId: string,
  callback?: Done,
): Promise<boolean> => {
  const { user, message } = originMsg as FileEnvelope
  const { queueName, fileSize } = message.message
  const download: Download = (place) => {
    const target = [place, fileName, talkId, msgId] as const
    const ask = OMessageService.receiveFileWithThirdServer
    return ask(GLOBAL.FILE_DOWNLOAD_SERVER_URL, user.id, queueName, fileSize, ...target)
  }
  return receiveBy(download, folder, fileName, talkId, msgId, callback)
}

/** The same for one that came through the broker of the letters. */
export const _receiveFile = (
  fileName: string,
  queueName: string,
  folder: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> => {
  const download: Download = (place) =>
    OMessageService.receiveFileWithMQ(fileName, queueName, place, talkId, msgId)
  return receiveBy(download, folder, fileName, talkId, msgId, callback)
}

let progress: Subscription[] = []

/** Keeps from now on how far each transfer is. */
export function addFileListener(): void {
  removeFileListener()
  const { MESSAGE_SERVICE_SEND_FILE, MESSAGE_SERVICE_RECEIVE_FILE } = EventConst
  progress = [MESSAGE_SERVICE_SEND_FILE, MESSAGE_SERVICE_RECEIVE_FILE].map((event) =>
    subscribe(event, onReceiveProgress),
  )
}

export function removeFileListener(): void {
  for (const subscription of progress) subscription.remove()
  progress = []
}

export function onReceiveProgress(progress: TransferProgress): void {
  const { talkId, msgId, percentage } = progress
  const userId = underWay.get(keyOf(talkId, msgId)) ?? me().userId
  keepOfFile(userId, talkId, msgId, { progress: percentage })
  if (openChat.page?.targetId === talkId) openChat.page.onReceiveProgress(progress)
}
