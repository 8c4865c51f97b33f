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

let change = (record: ChatRecord): void => void store.dispatch(addChat(record))

/** Changes what the conversations of an account have kept. */
export const ChatMessageDispatcher = {
  /** Says who keeps the conversations, in place of the store. */
  setHandle(handle: typeof change): void {
    change = handle
  },
  pushMessage: (record: StoredRecord) => change({ ...record, operate: 'add' }),
  unReadMessage: (talk: Talk) => change({ ...talk, operate: 'unRead' }),
  readMessage: (talk: Talk) => change({ ...talk, operate: 'read' }),
  /** The conversation goes with all that was said. */
  delMessage: (talk: Talk) => change({ ...talk, operate: 'del' }),
  editMessage: (edit: Edit) => change({ ...edit, operate: 'edit' }),
}
