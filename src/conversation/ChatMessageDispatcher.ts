import { addChat, type ChatRecord, type StoredMessage, store } from '@/store'

interface Talk {
  /** The account on this device. */
  userId: string
  /** The friend's id, the group's, or 1 for the friend requests. */
  talkId: string | number
}

export interface StoredRecord extends Talk, StoredMessage {}

interface Edit extends Talk {
  msgId: number
  type?: number
  editItem: Partial<StoredMessage>
}

const change = (record: ChatRecord) => void store.dispatch(addChat(record))

/** Changes what the conversations of an account have kept. */
export const ChatMessageDispatcher = {
  pushMessage: (record: StoredRecord) => change({ ...record, operate: 'add' }),
  unReadMessage: (talk: Talk) => change({ ...talk, operate: 'unRead' }),
  readMessage: (talk: Talk) => change({ ...talk, operate: 'read' }),
  /** The conversation goes with all that was said. */
  delMessage: (talk: Talk) => change({ ...talk, operate: 'del' }),
  editMessage: (edit: Edit) => change({ ...edit, operate: 'edit' }),
}
