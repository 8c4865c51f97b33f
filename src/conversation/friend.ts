import { _logout, onUserLoggedin } from './connection'
import { _closeCowork, handleCowork, joinCowork, leaveCowork, sendCoworkInvitation } from './coworkOperations'
import { addGroupMember, createGroupTalk, removeGroupMember } from './groups'
import { getMsgByMsgId, getMsgId, getTargetUser, storeMessage } from './histories'
import { loadMsg } from './loadMsg'
import { openChat, setCurChat, setCurMod } from './openChat'
import { startSendLocation } from './ownPosition'
import { _sendMessage, isGroupMsg } from './sendMessage'
import { onReceiveProgress, receiveFile, sendFile } from './transfers'

const friend = {
  onUserLoggedin,
  _logout,
  _sendMessage,
  isGroupMsg,
  storeMessage,
  getMsgId,
  getMsgByMsgId,
  loadMsg,
  getTargetUser,
  sendFile,
  receiveFile,
  onReceiveProgress,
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
  get curChat() {
    return openChat.page
  },
  get curMod() {
    return openChat.module
  },
}

export type Friend = typeof friend

/** The conversation of the account at work, for every screen. */
export const getFriend = (): Friend => friend
