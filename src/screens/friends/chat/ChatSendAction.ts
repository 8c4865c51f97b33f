import type { FileContent } from '@/conversation'

/** An archive that a conversation sends as soon as it is open. */
export interface ChatSendAction {
  name: 'onSendFile'
  type: FileContent['type']
  filePath: string
  /** Without an ending. */
  fileName: string
  extraInfo?: { datasourceAlias?: string }
}
