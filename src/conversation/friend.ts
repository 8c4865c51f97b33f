/*
 * Gathers the functions of the conversation modules into one object, which screens get through
 * `getFriend`. Most of the work is done in the imported modules; here the list is only read anew,
 * and a choice of how to find more people is turned into a page. There is one such object for the
 * whole app, whichever account is at work.
 */
import { toPage } from '@/utils/navigation/toPage'
import {
  _logout,
  disconnect,
  endCheckAvailability,
  handleNetworkState,
  handleStateChange,
  inbox,
  initServerInfo,
  onUserLoggedin,
  reach,
  restart,
  startCheckAvailability,
} from './connection'
import { _closeCowork, handleCowork, joinCowork, leaveCowork, sendCoworkInvitation } from './coworkOperations'
import { FriendListStore } from './FriendListStore'
import { addGroupMember, createGroupTalk, removeGroupMember } from './groups'
import { getMsgByMsgId, getMsgId, getTargetUser, storeMessage } from './histories'
import { loadMsg, loadMsgByMsgId } from './loadMsg'
import { openChat, setCurChat, setCurMod } from './openChat'
import { startSendLocation } from './ownPosition'
import { _sendMessage, isGroupMsg } from './sendMessage'
import {
  _receiveFile,
  _sendFile,
  addFileListener,
  onReceiveProgress,
  receiveFile,
  removeFileListener,
  sendFile,
} from './transfers'

/** Pages follow the list by themselves; this reads it anew. */
const refreshList = async (): Promise<void> => void (await FriendListStore.getLocalFriendList())

/** The ways to more people to talk with, by their numbers. */
const waysToMore: Record<number, () => void> = {
  1: toPage('AddFriend'),
  2: toPage('CreateGroupChat'),
  3: toPage('RecommendFriend'),
}

/**
 * Some functions go by two names, such as `updateServices` and `onUserLoggedin`, so a change to
 * one reaches the callers of both.
 */
const friend = {
  initServerInfo,
  connectService: reach,
  disconnectService: disconnect,
  restartService: restart,
  startCheckAvailability,
  endCheckAvailability,
  handleStateChange,
  handleNetworkState,
  onUserLoggedin,
  updateServices: onUserLoggedin,
  _logout,
  ...inbox,
  refreshList,
  refreshMsg: refreshList,
  // A number outside 1 to 3 does nothing.
  addMore: (choice: number): void => waysToMore[choice]?.(),
  _sendMessage,
  isGroupMsg,
  storeMessage,
  getMsgId,
  getMsgByMsgId,
  loadMsg,
  loadMsgByMsgId,
  getTargetUser,
  sendFile,
  receiveFile,
  _sendFile,
  _receiveFile,
  onReceiveProgress,
  addFileListener,
  removeFileListener,
  createGroupTalk,
  addGroupMember,
  removeGroupMember,
  handleCowork,
  sendCoworkInvitation,
  joinCowork,
  leaveCowork,
  _closeCowork,
  startSendLocation,
  setCurChat,
  setCurMod,
  // A getter, because the open chat changes: a plain property would keep the page that was open
  // when this object was made.
  get curChat() {
    return openChat.page
  },
  get curMod() {
    return openChat.module
  },
}

export type Friend = typeof friend

declare module '@/utils/GLOBAL' {
  interface Registry {
    getFriend?: () => Friend
  }
}

/** The conversation of the account at work, for every screen. */
export const getFriend = (): Friend => friend
