import type { MapModule } from '@/store'
import { ChatMessageDispatcher } from './ChatMessageDispatcher'
import { me } from './currentUser'
import type { TargetUser } from './histories'
import type { FileContent, FileRecord } from './MessageEnvelope'

export interface TransferProgress {
  talkId: string
  msgId: number
  /** 0 also when it has failed. */
  percentage: number
}

/** What somebody who opens a conversation wants it to send. */
export interface ChatAction {
  name: 'onSendFile' | (string & {})
  /** None for what belongs among the account's data without being a map. */
  type?: FileContent['type']
  /** An archive that was made for this alone. */
  filePath: string
  /** Without an ending. */
  fileName: string
  extraInfo?: Pick<FileRecord, 'datasourceAlias'>
}

/** A page that shows a conversation, as the application talks to it. */
export interface ChatPage {
  readonly targetId: string
  readonly targetUser: TargetUser
  /** A message of this conversation has been stored. */
  onReceive(msgId: number): void
  /** A message has come for another conversation. */
  showInformSpot(isShown: boolean): void
  onReceiveProgress(progress: TransferProgress): void
  /** A friend or group has another name. */
  onFriendListChanged(): void
  /** The group is over for this user; told in words. */
  onEnd(reason: string): void
  setCoworkMode(isOn: boolean): void
  back(): void
  _handleAciton(actions: readonly ChatAction[]): void
}

/** The chat page that opened last, until it closes, and the map module of a running cowork. */
export const openChat: { page?: ChatPage; openedAt?: number; module?: MapModule } = {}

/** A page that closes after a newer one has opened leaves that one be. */
export function setCurChat(page: ChatPage | undefined, openedAt: number): void {
  if (!page && openedAt !== openChat.openedAt) return
  openChat.page = page
  openChat.openedAt = openedAt
  if (page) ChatMessageDispatcher.readMessage({ userId: me().userId, talkId: page.targetId })
}

export function setCurMod(module: MapModule | undefined): void {
  openChat.module = module
}
