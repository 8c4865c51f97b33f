import { type ChatLine, chatLine } from '@/platform/chatLine'
import { deviceId } from '@/platform/deviceId'
import { files } from '@/platform/files/files'
import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { EventConst } from '../codes/EventConst'
import { Refusal } from '../online/contentServer'
import type { DeviceSession } from '../session'

const relay = `${onlineService}/relay`

interface Member {
  id: string
  name?: string
}

/** Letters and files between the devices of a team. */
export function createOMessageService({ events }: Pick<DeviceSession, 'events'>) {
  let line: ChatLine | undefined
  /** Its address and its user. */
  let way = ''
  const wayTo = (gateway: string, userId: string) => {
    const address = new URL(gateway, location.href).href.replace(/^http/, 'ws')
    return { address, wanted: `${address} ${userId}` }
  }
  /** The chat needs the line. */
  let isChatting = false
  /** Who else speaks over it. */
  const guests = new Set<string>()

  const hangUp = () => {
    line?.close()
    line = undefined
  }
  const giveUp = (own: ChatLine) => {
    own.close()
    if (line === own) line = undefined
  }
  const connected = () => {
    if (!line) throw new Error('There is no connection to the message service')
    return line
  }

  const receive = async (_userId?: string): Promise<boolean> =>
    connected().receive((delivery) => events.emit(EventConst.MESSAGE_SERVICE_RECEIVE, delivery))
  /** Letters wait at the broker. */
  const rest = async () => line?.rest()

  /** Each step is written down by its listener, so there are only a few in a second. */
  function tellProgress(kind: 'SEND' | 'RECEIVE', talkId: string, msgId: number) {
    const event = EventConst[`MESSAGE_SERVICE_${kind}_FILE` as const]
    let last = 0
    const tell = (percentage: number) => events.emit(event, { talkId, msgId, percentage })
    return {
      step(bytes: number, total = 0) {
        if (!total || Date.now() - last < 300) return
        last = Date.now()
        tell(Math.min(99, Math.floor((bytes / total) * 100)))
      },
      end: () => tell(100),
    }
  }

  async function sendFileWithThirdServer(
    address: string | undefined,
    path: string,
    _userId: string,
    talkId: string,
    msgId: number,
  ): Promise<{ queueName: string }> {
    if (!address) throw new Error('No relay for files is known')
    const progress = tellProgress('SEND', talkId, msgId)
    const parts = new FormData()
    parts.append('file', await files.content(path), 'file')
    const answer = await http.send(address, {
      method: 'POST',
      parts,
      withSession: true,
      onSent: progress.step,
    })
    if (!answer.ok) throw new Refusal(answer.status, `${address} takes no file`)
    const { queueName } = await answer.json()
    progress.end()
    return { queueName }
  }
  /** False when the file is no longer there. */
  async function receiveFileWithThirdServer(
    address: string | undefined,
    _senderId: string,
    queueName: string | undefined,
    fileSize: number,
    folder: string,
    fileName: string,
    talkId: string,
    msgId: number,
  ): Promise<boolean> {
    if (!address) throw new Error('No relay for files is known')
    if (!queueName) return false
    const progress = tellProgress('RECEIVE', talkId, msgId)
    const isThere = await files.download(
      `${folder}/${fileName}`,
      `${address}/${encodeURIComponent(queueName)}`,
      { withSession: true },
      (bytes) => progress.step(bytes, fileSize),
    )
    if (!isThere) return false
    progress.end()
    return true
  }

  return {
    /**
     * The gateway knows by the session who we are, so it wants neither name nor password. False: there is no way to it at
     * the moment. Once it is true, the line mends itself until it is closed. Asked again, it begins anew without losing what
     * is under way.
     */
    async connectService(
      gateway: string | undefined,
      _port: unknown,
      _hostName: unknown,
      _userName: unknown,
      _password: unknown,
      userId: string,
    ): Promise<boolean> {
      isChatting = true
      const former = line
      const next = gateway ? wayTo(gateway, userId) : undefined
      if (next?.wanted !== way) hangUp()
      if (!next) return false
      const { address, wanted } = next
      way = wanted
      line ??= chatLine(address, userId, deviceId())
      const own = line
      const isConnected = await (own === former ? own.renew() : own.connected)
      if (!isConnected) giveUp(own)
      return isConnected && line === own
    },
    async disconnectionService(): Promise<void> {
      isChatting = false
      hangUp()
    },
    /**
     * Speaks over the line of the chat, which goes on as it is, or begins one. The account has no second line to its
     * letters, so none leads elsewhere meanwhile: false.
     */
    async joinService(guest: string, gateway: string, userId: string): Promise<boolean> {
      const { address, wanted } = wayTo(gateway, userId)
      if (line && wanted !== way) return false
      guests.add(guest)
      way = wanted
      line ??= chatLine(address, userId, deviceId())
      const own = line
      const isThere = await own.isThere()
      // Whoever hasn't got through needs no line, and may never say so.
      if (!isThere) guests.delete(guest)
      if (!isThere && !isChatting && guests.size === 0) giveUp(own)
      return isThere
    },
    /** The line ends with the last who needs it. */
    async leaveService(guest: string): Promise<void> {
      guests.delete(guest)
      if (!isChatting && guests.size === 0) hangUp()
    },

    /** False: another device of this account receives. Letters come as the event's `Delivery`. */
    startReceiveMessage: receive,
    receiveMessage: receive,
    resume: receive,
    stopReceiveMessage: rest,
    suspend: rest,

    /**
     * True once the broker keeps the letter for everybody it is meant for. Sent again under the same id, it is read once, even if
     * the first one did arrive.
     */
    sendMessage: async (message: string, targetId: string, letterId?: string): Promise<boolean> =>
      connected().send(message, targetId, letterId),
    declareSession: async (members: Member[], sessionId: string): Promise<boolean> =>
      connected().declare(
        members.map(({ id }) => id),
        sessionId,
      ),
    exitSession: async (userId: string, sessionId: string): Promise<boolean> =>
      connected().exit(userId, sessionId),

    sendFileWithThirdServer,
    receiveFileWithThirdServer,
    /** The broker takes nothing but letters: files go through the relay, whichever way is asked for. */
    sendFileWithMQ: (_broker: string, path: string, _name: string, talkId: string, msgId: number) =>
      sendFileWithThirdServer(relay, path, '', talkId, msgId),
    receiveFileWithMQ: (name: string, queueName: string, folder: string, talkId: string, msgId: number) =>
      receiveFileWithThirdServer(relay, '', queueName, 0, folder, name, talkId, msgId),
  }
}
