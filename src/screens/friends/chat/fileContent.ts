import { type FileContent, type MessageEnvelope, MsgConstant } from '@/conversation'

const kinds: readonly number[] = [
  MsgConstant.MSG_PICTURE,
  MsgConstant.MSG_FILE,
  MsgConstant.MSG_MAP,
  MsgConstant.MSG_LAYER,
  MsgConstant.MSG_DATASET,
]

/** What a message says of its picture or file; nothing when it has none, or doesn't say enough of it. */
export function fileContent({ type, message }: MessageEnvelope): FileContent | undefined {
  const isChat = type === MsgConstant.MSG_SINGLE || type === MsgConstant.MSG_GROUP
  if (!isChat || typeof message === 'string' || !kinds.includes(message.type)) return undefined
  const content = message as FileContent
  return content.message?.fileSize ? content : undefined
}
