import { OMessageService } from '@/bridge/EngineBridge'
import { getLanguage } from '@/language'
import { cloneObj } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { ChatMessageDispatcher } from './ChatMessageDispatcher'
import { me } from './currentUser'
import { getMsgByMsgId } from './histories'
import type { ChatEnvelope, FileContent, FileRecord, MessageEnvelope } from './MessageEnvelope'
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

/** Writes into the file record of a stored message. */
function keepOfFile(talkId: string, msgId: number, change: Partial<FileRecord>): void {
  const entry = getMsgByMsgId(talkId, msgId)
  if (!entry) return
  const originMsg = cloneObj(entry.originMsg) as FileEnvelope
  Object.assign(originMsg.message.message, change)
  ChatMessageDispatcher.editMessage({ userId: me().userId, talkId, msgId, editItem: { originMsg } })
}

/** Gives a file to the relay, then tells the others that it is there. True once they have been told. */
export async function sendFile(
  envelope: FileEnvelope,
  path: string,
  talkId: string,
  msgId: number,
  callback?: Done,
): Promise<boolean> {
  const isSent = await upload(envelope, path, talkId, msgId).catch((error) => {
    console.warn(`${path} can't be sent: ${error}`)
    return false
  })
  callback?.(isSent)
  return isSent
}

async function upload(envelope: FileEnvelope, path: string, talkId: string, msgId: number): Promise<boolean> {
  const { queueName } = await OMessageService.sendFileWithThirdServer(
    GLOBAL.FILE_UPLOAD_SERVER_URL,
    path,
    me().userId,
    talkId,
    msgId,
  )
  keepOfFile(talkId, msgId, { queueName })
  const { message } = envelope
  const named = { ...envelope, message: { ...message, message: { ...message.message, queueName } } }
  return _sendMessage(JSON.stringify(named), talkId)
}

interface ShownMessage {
  _id: number
  originMsg: MessageEnvelope
}

/** Fetches the file of a message into a folder, both from the home directory on. */
export async function receiveFile(
  message: ShownMessage,
  folder: string,
  fileName: string,
  talkId: string,
  callback?: Done,
): Promise<boolean> {
  const words = getLanguage(GLOBAL.language).Friends
  const { user, message: content } = message.originMsg as FileEnvelope
  const { queueName, fileSize } = content.message
  const home = await FileTools.getHomeDirectory()
  try {
    const isThere = await OMessageService.receiveFileWithThirdServer(
      GLOBAL.FILE_DOWNLOAD_SERVER_URL,
      user.id,
      queueName,
      fileSize,
      home + folder,
      fileName,
      talkId,
      message._id,
    )
    const filePath = `${folder}/${fileName}`
    if (isThere === true) keepOfFile(talkId, message._id, { filePath })
    else await FileTools.deleteFile(home + filePath)
    Toast.show(isThere === true ? words.RECEIVE_SUCCESS : words.RECEIVE_FAIL_EXPIRE)
    callback?.(isThere === true)
    return isThere === true
  } catch (error) {
    console.warn(`${fileName} can't be received: ${error}`)
    Toast.show(words.RECEIVE_FAIL_NETWORK)
    callback?.(false)
    return false
  }
}

export function onReceiveProgress(progress: TransferProgress): void {
  const { talkId, msgId, percentage } = progress
  keepOfFile(talkId, msgId, { progress: percentage })
  if (openChat.page?.targetId === talkId) openChat.page.onReceiveProgress(progress)
}
