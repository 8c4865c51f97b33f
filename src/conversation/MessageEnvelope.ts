import type { MsgConstant } from './MsgConstant'

type Code = typeof MsgConstant

export interface Person {
  id: string
  name: string
}

export interface Sender extends Person {
  /** The conversation as the receiver knows it: the sender's own id, or that of the group or the cowork. */
  groupID: string
  groupName?: string
}

export interface FileRecord {
  fileName: string
  /** Bytes. */
  fileSize: number
  /** Where the file lies on this device, from the home directory on; empty as long as it isn't here. */
  filePath: string
  /** Percent of the transfer on this device. */
  progress: number
  /** What the relay calls the file. */
  queueName?: string
  /** A small PNG of a picture, in Base64. */
  imgdata?: string
  datasourceAlias?: string
}

export interface FileContent {
  type: Code['MSG_PICTURE' | 'MSG_FILE' | 'MSG_MAP' | 'MSG_DATASET' | 'MSG_LAYER']
  message: FileRecord
}

export interface LocationContent {
  type: Code['MSG_LOCATION']
  /** Degrees; the inner message is the address. */
  message: { message: string; longitude: number; latitude: number }
}

export interface InvitationContent {
  type: Code['MSG_INVITE_COWORK']
  module: string
  mapName: string
  coworkId: string
}

export type ChatContent = string | FileContent | LocationContent | InvitationContent

interface Letter<Type extends number, Message> {
  type: Type
  user: Sender
  /** Milliseconds since 1970. */
  time: number
  message: Message
  /** Set by the receiving device: the conversation was not open. */
  unReadMsg?: boolean
  /** Set by the receiving device: whether a friend request has been answered. */
  consumed?: boolean
}

export type ChatEnvelope = Letter<Code['MSG_SINGLE' | 'MSG_GROUP'], ChatContent>
export type CoworkEnvelope = Letter<Code['MSG_COWORK'], { type: number; [more: string]: unknown }>

/** What one user sends to another or to a group. */
export type MessageEnvelope =
  | ChatEnvelope
  | CoworkEnvelope
  | Letter<Code['MSG_ADD_FRIEND' | 'MSG_DEL_FRIEND' | 'MSG_ACCEPT_FRIEND' | 'MSG_REJECT'], string>
  | Letter<Code['MSG_MODIFY_GROUP_NAME'], { name: string }>
  | Letter<Code['MSG_CREATE_GROUP'], { oldMembers: Person[]; newMembers: Person[] }>
  | Letter<Code['MSG_REMOVE_MEMBER'], { members: Person[] }>
  | Letter<Code['MSG_DISBAND_GROUP'], string>
