import { OMessageService, Refusal } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { cloneObj } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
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

/** Milliseconds for a message of some lines. */
const readingTime = 8000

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

/** Gives a file to the relay, then tells the others that it is there. True once they have been told. */
export async function sendFile(
  envelope: FileEnvelope,
  path: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> {
  const upload = async (userId: string) => {
    await messageService.reach()
    const { message, time } = envelope
    let { queueName } = message.message
    // On a bad line it may have got there although the letter about it didn't.
    if (queueName && Date.now() - time < relayTime) onReceiveProgress({ talkId, msgId, percentage: 100 })
    else {
      const address = GLOBAL.FILE_UPLOAD_SERVER_URL
      const answer = await OMessageService.sendFileWithThirdServer(address, path, userId, talkId, msgId)
      queueName = answer.queueName
      keepOfFile(userId, talkId, msgId, { queueName })
    }
    const named = { ...envelope, message: { ...message, message: { ...message.message, queueName } } }
    const { letterId } = getMsgByMsgId(talkId, msgId, userId) ?? {}
    return _sendMessage(JSON.stringify(named), talkId, false, undefined, letterId)
  }
  const isSent = await transfer(talkId, msgId, upload).catch((error) => {
    console.warn(`${path} can't be sent: ${error}`)
    const reason = error instanceof Refusal ? whyNotOnline(error) : ''
    if (reason) Toast.show(reason, { duration: readingTime })
    return false
  })
  callback?.(isSent)
  return isSent
}

interface ShownMessage {
  _id: number
  originMsg: MessageEnvelope
}

/** Fetches the file of a message into a folder, from the home directory on. */
export async function receiveFile(
  { _id: msgId, originMsg }: ShownMessage,
  folder: string,
  fileName: string,
  talkId: string,
  callback?: Done,
): Promise<boolean> {
  const { user, message } = originMsg as FileEnvelope
  const { queueName, fileSize } = message.message
  const filePath = `${folder}/${fileName}`
  const download = async (userId: string) => {
    await messageService.reach()
    const [address, home] = [GLOBAL.FILE_DOWNLOAD_SERVER_URL, await FileTools.getHomeDirectory()]
    const target = [home + folder, fileName, talkId, msgId] as const
    const ask = OMessageService.receiveFileWithThirdServer
    const isThere = (await ask(address, user.id, queueName, fileSize, ...target)) === true
    if (isThere) keepOfFile(userId, talkId, msgId, { filePath })
    else await FileTools.deleteFile(home + filePath)
    return isThere ? 'RECEIVE_SUCCESS' : 'RECEIVE_FAIL_EXPIRE'
  }
  const outcome = await transfer(talkId, msgId, download).catch((error) => {
    console.warn(`${fileName} can't be received: ${error}`)
    return 'RECEIVE_FAIL_NETWORK' as const
  })
  Toast.show(words().Friends[outcome])
  const isThere = outcome === 'RECEIVE_SUCCESS'
  callback?.(isThere)
  return isThere
}

export function onReceiveProgress(progress: TransferProgress): void {
  const { talkId, msgId, percentage } = progress
  const userId = underWay.get(keyOf(talkId, msgId)) ?? me().userId
  keepOfFile(userId, talkId, msgId, { progress: percentage })
  if (openChat.page?.targetId === talkId) openChat.page.onReceiveProgress(progress)
}
