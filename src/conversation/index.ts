/** Friends, chat and working together. It belongs to the application and runs beside all screens. */

export { ChatMessageDispatcher, type StoredRecord } from './ChatMessageDispatcher'
export { type CoworkMessage, CoworkSession, type GeometryNews } from './CoworkSession'
export { startConversation } from './connection'
export { FriendListStore } from './FriendListStore'
export { type Friend, getFriend } from './friend'
export type { FriendEntry, FriendListFile, GroupEntry } from './friendList'
export type { HistoryEntry, TargetUser } from './histories'
export { friendRequests, isGroupId, makerOf, wholeSecond } from './ids'
export type * from './MessageEnvelope'
export { MsgConstant } from './MsgConstant'
export type { ChatPage, TransferProgress } from './openChat'
export type { FileEnvelope } from './transfers'
