import { getFriend, type HistoryEntry } from '@/conversation'
import { me } from '@/conversation/currentUser'
import { files } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { lastName } from '@/platform/files/path'
import { readableName } from '@/platform/files/safeName'
import { accountFolder } from '@/utils/accountFolder'
import { fileContent } from '../chat/fileContent'

const underWay = new Set<string>()
const keyOf = (talkId: string, { msgId }: HistoryEntry) => JSON.stringify([me().userId, talkId, msgId])

export const isFetching = (talkId: string, message: HistoryEntry) => underWay.has(keyOf(talkId, message))

/** Whether the file of a message has come, and still lies on this device. */
export async function isHere({ originMsg }: HistoryEntry): Promise<boolean> {
  const { progress, filePath } = fileContent(originMsg)!.message
  return progress === 100 && Boolean(filePath) && files.exists(filePath)
}

/** Brings the file of a message to this device, under a name that is free. What came half is gone when it fails. */
export async function fetchFile(talkId: string, message: HistoryEntry): Promise<boolean> {
  const key = keyOf(talkId, message)
  const { fileName = '' } = fileContent(message.originMsg)?.message ?? {}
  const folder = `${accountFolder(me().userName)}ReceivedFiles`
  underWay.add(key)
  try {
    await files.createFolder(folder)
    const taken = (await files.list(folder)).map(({ name }) => name)
    const name = freeName(readableName(lastName(fileName) || 'file'), taken)
    const shown = { _id: message.msgId, originMsg: message.originMsg }
    if (await getFriend().receiveFile(shown, folder, name, talkId)) return true
    getFriend().onReceiveProgress({ talkId, msgId: message.msgId, percentage: 0 })
    if (await files.exists(`${folder}/${name}`)) await files.remove(`${folder}/${name}`)
    return false
  } finally {
    underWay.delete(key)
  }
}
