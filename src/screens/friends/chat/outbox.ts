import type { AlbumItem } from '@/components'
import {
  type ChatContent,
  type ChatEnvelope,
  ChatMessageDispatcher,
  type FileContent,
  FriendListStore,
  getFriend,
  type HistoryEntry,
  isGroupId,
  MsgConstant,
  wholeSecond,
} from '@/conversation'
import { me } from '@/conversation/currentUser'
import { recordOf } from '@/conversation/histories'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { FileTools } from '@/utils/FileTools'
import { Toast } from '@/utils/toast'
import { fileContent } from './fileContent'
import { thumbnail } from './thumbnail'

/** Messages on their way at this moment. What the device has kept as being on its way but isn't here never left. */
const underWay = new Set<string>()
const keyOf = (talkId: string, msgId: number) => JSON.stringify([me().userId, talkId, msgId])

/** Whether an own message is still on its way, or has to be sent again. Nothing: the others have it. */
export function stateOf(talkId: string, { msgId, outgoing }: HistoryEntry): 'sending' | 'failed' | undefined {
  return outgoing === 'sending' && !underWay.has(keyOf(talkId, msgId)) ? 'failed' : outgoing
}

function envelopeOf(talkId: string, message: ChatContent): ChatEnvelope {
  const { userId: id, nickname: name } = me()
  const isGroup = isGroupId(talkId)
  return {
    type: isGroup ? MsgConstant.MSG_GROUP : MsgConstant.MSG_SINGLE,
    time: wholeSecond(),
    user: {
      name,
      id,
      groupID: isGroup ? talkId : id,
      groupName: isGroup ? getFriend().getTargetUser(talkId).title : '',
    },
    message,
  }
}

/** Keeps a message in the conversation, then sends it, once `former` has gone. It stays there whatever comes of it. */
function post(talkId: string, content: ChatContent, former?: Promise<boolean>): Promise<boolean> {
  const envelope = envelopeOf(talkId, content)
  const msgId = getFriend().getMsgId(talkId)
  const show = () => {
    const record = { ...recordOf(envelope), userId: me().userId, talkId, msgId }
    const letterId = crypto.randomUUID().slice(0, 13)
    ChatMessageDispatcher.pushMessage({ ...record, outgoing: 'sending', letterId })
  }
  return leave(talkId, msgId, envelope, show, former)
}

async function leave(
  talkId: string,
  msgId: number,
  envelope: ChatEnvelope,
  show: () => void,
  former?: Promise<boolean>,
) {
  const { userId } = me()
  const key = keyOf(talkId, msgId)
  underWay.add(key)
  show()
  // Without one to wait for, this is still within the tap: browsers answer some questions only there.
  const isNext = former ? await former : true
  const isSent = isNext && (await delivered(talkId, msgId, envelope))
  underWay.delete(key)
  const editItem = { outgoing: isSent ? undefined : ('failed' as const) }
  ChatMessageDispatcher.editMessage({ userId, talkId, msgId, editItem })
  return isSent
}

async function delivered(talkId: string, msgId: number, envelope: ChatEnvelope): Promise<boolean> {
  if (FriendListStore.getIsFriend(talkId) === 0) {
    const notice = { type: MsgConstant.MSG_REJECT, message: '', time: wholeSecond(), user: nobody }
    getFriend().storeMessage(notice, talkId, getFriend().getMsgId(talkId))
    return false
  }
  const content = fileContent(envelope)
  if (!content) {
    const { letterId } = getFriend().getMsgByMsgId(talkId, msgId) ?? {}
    return getFriend()._sendMessage(JSON.stringify(envelope), talkId, false, undefined, letterId)
  }
  // Where the file lies on this device is nobody else's business.
  const message = { ...content, message: { ...content.message, filePath: '' } }
  const isSent = await getFriend().sendFile({ ...envelope, message }, content.message.filePath, talkId, msgId)
  if (!isSent) getFriend().onReceiveProgress({ talkId, msgId, percentage: 0 })
  return isSent
}

const nobody = { id: '', name: '', groupID: '' }

export const sendText = (talkId: string, text: string) => post(talkId, text)

export const sendLocation = (talkId: string, message: string, longitude: number, latitude: number) =>
  post(talkId, { type: MsgConstant.MSG_LOCATION, message: { message, longitude, latitude } })

/**
 * Sends an archive that was made for this alone: it is deleted once the others have it. `name` is what it holds, without
 * an ending. It may need what a `former` one brings, and doesn't go without that.
 */
export async function sendArchive(
  talkId: string,
  type: FileContent['type'],
  filePath: string,
  name: string,
  extra: { datasourceAlias?: string } = {},
  former?: Promise<boolean>,
): Promise<boolean> {
  const fileSize = (await files.entry(filePath))?.size ?? 0
  const record = { fileName: `${name}.zip`, fileSize, filePath, progress: 0, ...extra }
  const isSent = await post(talkId, { type, message: record }, former)
  return endOfArchive(isSent, filePath)
}

async function endOfArchive(isSent: boolean, filePath: string): Promise<boolean> {
  Toast.show(words().Friends[isSent ? 'SEND_SUCCESS' : 'SEND_FAIL_NETWORK'])
  if (isSent) await FileTools.deleteFile(filePath)
  return isSent
}

export async function sendPicture(talkId: string, { uri, filename }: AlbumItem): Promise<boolean> {
  const photo = await files.content(uri)
  const message = {
    fileName: filename || lastName(uri),
    fileSize: photo.size,
    filePath: uri,
    progress: 0,
    imgdata: await thumbnail(photo),
  }
  return endOfPicture(await post(talkId, { type: MsgConstant.MSG_PICTURE, message }))
}

function endOfPicture(isSent: boolean): boolean {
  if (!isSent) Toast.show(words().Friends.SEND_FAIL)
  return isSent
}

/** Once more, for a message that nobody has got. */
export async function sendAgain(talkId: string, { msgId, originMsg }: HistoryEntry): Promise<boolean> {
  const envelope = originMsg as ChatEnvelope
  const { userId } = me()
  const isSent = await leave(talkId, msgId, envelope, () =>
    ChatMessageDispatcher.editMessage({ userId, talkId, msgId, editItem: { outgoing: 'sending' } }),
  )
  const content = fileContent(envelope)
  if (!content) return isSent
  if (content.type === MsgConstant.MSG_PICTURE) return endOfPicture(isSent)
  return endOfArchive(isSent, content.message.filePath)
}
