import { WebSocketServer } from 'ws'
import { MsgConstant } from '../src/conversation/MsgConstant.js'
import { longestLetter } from '../src/platform/limits.js'
import { reachBroker } from './broker.mjs'
import { idsOf, isGroup, isHonest, makerOf } from './isHonest.mjs'
import { onTime } from './onTime.mjs'

const exchange = 'message.group'
/** What a letter can take, whatever its script and however many quotes are escaped, with the words around it. */
const mostBytes = 4 * longestLetter
/** Of one page that the broker hasn't kept yet; the page has to wait with more. */
const mostWords = 500
/** Letters that a page has at a time and isn't done with: they stay in our memory while its network is slow. */
const mostUnread = 50
/** That one account has made: after each start all groups go to the broker again before anybody talks. */
const mostGroups = 5000
/** Of one account, also those of pages that have gone without a word. */
const mostLines = 20
/** @type {Omit<import('./isHonest.mjs').Group, 'id'>} */
const nobody = { members: [], invited: [], gone: [] }
export const queueOf = (/** @type {string} */ user) => `Message_${user}`
const joined = (/** @type {string[][]} */ ...lists) => [...new Set(lists.flat())]
/** Nothing where a text is no letter: its page would send it again on every new line. @returns {any} */
function envelopeIn(/** @type {string} */ text) {
  try {
    return Object(JSON.parse(text))
  } catch {
    return undefined
  }
}

/**
 * Joins pages to the message broker. Each page has a connection of its own there, which lives exactly as long as its
 * WebSocket: whatever breaks on either side, the page connects anew and gets again what it hasn't handled.
 * @param {{
 *   caller: (request: import('node:http').IncomingMessage) => import('./isHonest.mjs').Sender | undefined,
 *   isUser: (id: string) => boolean,
 *   groups: Groups,
 *   startChat: () => Promise<{ address: string }>,
 *   letters: ReturnType<typeof import('./waitingLetters.mjs').waitingLetters>,
 * }} service
 * @typedef {import('./isHonest.mjs').Group} Group
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<Group>>>} Groups
 */
export function chat({ caller, isUser, groups, startChat, letters }) {
  const server = new WebSocketServer({ noServer: true, maxPayload: mostBytes })
  /**
   * Who receives where.
   * @type {Map<string, { device: string, close: () => Promise<unknown>, isBehind: () => boolean }>}
   */
  const receivers = new Map()
  /** When somebody's page was last done with all that had come. @type {Map<string, number>} */
  const caughtUp = new Map()
  /** Devices that another one of the same account has just closed: they don't come back before it. @type {Map<string, string>} */
  const closed = new Map()
  /** Whose queue is known to be there. @type {Set<string>} */
  const present = new Set()
  /** @type {Map<string, number>} */
  const lines = new Map()

  /** Also for somebody who never came yet. */
  async function makeQueue(/** @type {import('amqplib').Channel} */ channel, /** @type {string} */ user) {
    if (present.has(user)) return
    const { messageCount } = await channel.assertQueue(queueOf(user), { durable: true })
    // The broker may write the last change of its lists down late. This one more saves the queue, and letters in it, from a crash.
    await channel.bindQueue(queueOf(user), exchange, user)
    if (messageCount === 0) await letters.forget(user)
    present.add(user)
  }

  /** Once in the life of a broker. @type {Promise<void> | undefined} */
  let restored
  /** A broker that was killed, or that lost its data, no longer knows who reads the letters of a group. */
  async function restoreGroups(/** @type {import('amqplib').Channel} */ channel) {
    for (const { id, members } of groups.all())
      for (const user of members.filter(isUser)) {
        await makeQueue(channel, user)
        await channel.bindQueue(queueOf(user), exchange, id)
      }
  }

  /** @param {import('ws').WebSocket} socket @param {import('./isHonest.mjs').Sender} sender */
  async function attend(socket, sender) {
    const me = sender.id
    const hangUp = () => socket.close(1013)
    const { address } = await startChat()
    const line = await reachBroker(address, { clientProperties: { connection_name: me } })
    const ended = new Promise((resolve) => line.on('close', resolve))
    const close = () => {
      line.close().catch(() => {})
      return ended
    }
    ended.then((fault) => {
      // A broker that was killed may have lost the youngest queues.
      present.clear()
      if (fault) restored = undefined
      hangUp()
    })
    socket.on('close', close)
    if (socket.readyState !== socket.OPEN) await close()
    const out = await line.createConfirmChannel()
    const inbox = await line.createChannel()
    for (const channel of [out, inbox]) channel.on('error', () => {}).on('close', hangUp)
    const unrouted = new Set()
    out.on('return', ({ properties }) => unrouted.add(properties.messageId))
    await out.assertExchange(exchange, 'direct', { durable: true })
    await makeQueue(out, me)
    restored ??= restoreGroups(out)
    await restored.catch((error) => {
      restored = undefined
      throw error
    })

    /** Letters that this page has and isn't done with. */
    let unread = 0

    /**
     * A full disk may not take the change of a group. Then the same people read along as before.
     * @param {string} id @param {string[]} users @param {Promise<void>} kept
     */
    async function orAsBefore(id, users, kept) {
      try {
        await kept
      } catch (error) {
        const members = groups.get(id)?.members ?? []
        for (const user of users)
          await out[members.includes(user) ? 'bindQueue' : 'unbindQueue'](queueOf(user), exchange, id)
        throw error
      }
    }
    /** @param {string} id @param {string[]} users */
    async function bind(id, users) {
      for (const user of users) {
        await makeQueue(out, user)
        await out.bindQueue(queueOf(user), exchange, id)
        const group = groups.get(id) ?? { id, ...nobody }
        const gone = group.gone.filter((one) => one !== user)
        const changed = { ...group, members: joined(group.members, [user]), gone }
        await orAsBefore(id, [user], groups.put(changed))
      }
    }
    /** @param {string} id @param {string[]} users */
    async function unbind(id, users) {
      for (const user of users) await out.unbindQueue(queueOf(user), exchange, id)
      const group = groups.get(id)
      const members = group?.members.filter((member) => !users.includes(member)) ?? []
      if (group && members.length > 0)
        await orAsBefore(id, users, groups.put({ ...group, members, gone: joined(group.gone, users) }))
      else if (group) await orAsBefore(id, users, groups.remove(id))
    }
    /**
     * Whoever no longer belongs to a conversation neither sees nor tells what its people do on a map, and isn't invited there.
     * @param {(cowork: Group) => boolean} isOfTalk @param {string[]} users
     */
    async function endCowork(isOfTalk, users) {
      for (const cowork of groups.all().filter((group) => group.talk && isOfTalk(group))) {
        await groups.put({ ...cowork, invited: cowork.invited.filter((user) => !users.includes(user)) })
        await unbind(cowork.id, users)
      }
    }

    /**
     * Nobody reads the letters of an account that was closed, or that an older copy of the data doesn't have. Its friends hear
     * what the device of a former friend would answer, and can end the friendship themselves.
     * @param {string} user @param {string} letter @param {number} type
     */
    function answerForClosed(user, letter, type) {
      if (type === MsgConstant.MSG_DEL_FRIEND) return true
      if (type !== MsgConstant.MSG_SINGLE) return false
      const now = Date.now()
      const words = { user: { id: user, name: '', groupID: user }, time: now - (now % 1000), message: '' }
      for (const answer of [MsgConstant.MSG_DEL_FRIEND, MsgConstant.MSG_REJECT]) {
        const options = { messageId: `${user} ${letter} ${answer}`, persistent: true }
        out.sendToQueue(queueOf(me), Buffer.from(JSON.stringify({ type: answer, ...words })), options)
      }
      return true
    }

    return {
      /** True once the broker keeps it in every queue it is meant for. @param {{ id: string, to: string, text: string }} letter */
      async send({ id, to, text }) {
        const envelope = envelopeIn(text)
        if (!envelope) return false
        const { type, message } = envelope
        const group = groups.get(to)
        const isLeaving = type === MsgConstant.MSG_REMOVE_MEMBER || type === MsgConstant.MSG_DISBAND_GROUP
        // The answer to this one was lost on its way, or the group itself with the latest data.
        if (isLeaving && (group ? group.gone.includes(me) : isGroup(to))) return true
        if (!isHonest(sender, to, envelope, group)) return false
        if (!isGroup(to) && !isUser(to)) return /^\d+$/.test(to) && answerForClosed(to, id, type)

        const cowork = message?.type === MsgConstant.MSG_INVITE_COWORK && groups.get(message.coworkId)
        // Whoever invites may come back, too.
        const invited = group?.members ?? [me, to]
        if (cowork) await groups.put({ ...cowork, invited: joined(cowork.invited, invited), talk: to })
        // Whoever is named anew comes back even after having left.
        if (type === MsgConstant.MSG_CREATE_GROUP) await bind(to, idsOf(message?.newMembers).filter(isUser))
        if (!isGroup(to)) await makeQueue(out, to)
        const all = isGroup(to) ? (groups.get(to)?.members ?? []) : [to]
        // Positions are for whoever is there: behind a letter that waits, the broker also keeps what has long expired.
        const isPassing = type === MsgConstant.MSG_COWORK && message?.type === MsgConstant.MSG_COWORK_GPS
        const readers = isPassing ? all.filter((user) => user !== me && receivers.has(user)) : all
        if (isPassing && readers.length === 0) return true
        if (!(await letters.take(me, readers, Buffer.byteLength(text)))) return false

        const messageId = `${me} ${id}`
        const options = {
          messageId,
          mandatory: true,
          persistent: !isPassing,
          expiration: isPassing ? 10_000 : undefined,
          BCC: isPassing ? readers.map(queueOf) : undefined,
        }
        const [post, key] = isGroup(to) && !isPassing ? [exchange, to] : ['', queueOf(readers[0] ?? to)]
        let tell = (/** @type {boolean} */ _is) => {}
        /** @type {Promise<boolean>} */
        const routed = new Promise((resolve) => {
          tell = resolve
        })
        // Unanswered, the page sends it again under the same id.
        out.publish(post, key, Buffer.from(onTime(text)), options, (error) => {
          const isRouted = !error && !unrouted.delete(messageId)
          if (!error && (isRouted || isGroup(to))) return tell(isRouted)
          present.delete(to)
          hangUp()
        })
        if (isLeaving && group && (await routed)) {
          const leaving = type === MsgConstant.MSG_DISBAND_GROUP ? group.members : idsOf(message.members)
          await unbind(to, leaving)
          await endCowork(({ talk }) => talk === to, leaving)
        }
        if (type === MsgConstant.MSG_DEL_FRIEND) {
          const both = [me, to]
          await endCowork(({ id, talk = '' }) => both.includes(talk) && both.includes(makerOf(id)), both)
        }
        // The next one may go out before this one is confirmed, but not before it is on its way.
        return { routed }
      },

      /** @param {{ users: string[], group: string }} words */
      async declare({ users: named, group: id }) {
        // Old lists also name people whose account was closed.
        const users = named.filter(isUser)
        const { members, invited, gone } = groups.get(id) ?? nobody
        const comesInvited = invited.includes(me) && users.every((user) => user === me)
        const mayAdd = makerOf(id) === me || members.includes(me) || comesInvited
        if (!isGroup(id) || !mayAdd) return false
        const made = groups.get(id) ? [] : groups.all().filter((group) => makerOf(group.id) === me)
        if (made.length >= mostGroups) return false
        // Members send the list they know, and it may be an old one.
        const added = users.filter((user) => !members.includes(user) && (user === me || !gone.includes(user)))
        await bind(id, added)
        return true
      },

      /** @param {{ user: string, group: string }} words */
      async exit({ user, group: id }) {
        if (user !== me && makerOf(id) !== me) return false
        // Where the one who began working together has gone, the others go on.
        if (groups.get(id)) await unbind(id, [user])
        return true
      },

      /**
       * False when another device of this account receives. The same device, after a break, takes over from itself.
       * @param {{ device: string }} words
       */
      async receive({ device }) {
        const other = receivers.get(me)
        if (other?.close === close) return true
        if ((other && other.device !== device) || closed.get(me) === device) return false
        await other?.close()
        receivers.set(me, { device, close, isBehind: () => unread > 0 })
        ended.then(() => {
          if (unread === 0) caughtUp.set(me, Date.now())
          if (receivers.get(me)?.close === close) receivers.delete(me)
        })
        /** What comes at once goes on together. @type {{ tag: number, id: string, message: string }[]} */
        const coming = []
        const passOn = () => socket.send(JSON.stringify({ letters: coming.splice(0) }))
        const deliver = (/** @type {import('amqplib').ConsumeMessage | null} */ letter) => {
          if (!letter) return hangUp()
          const { fields, properties, content } = letter
          unread++
          coming.push({ tag: fields.deliveryTag, id: properties.messageId, message: String(content) })
          if (coming.length === 1) setImmediate(passOn)
        }
        await inbox.prefetch(mostUnread)
        await inbox.consume(queueOf(me), deliver, { exclusive: true, consumerTag: device })
        return true
      },

      /** @param {{ tags: number[] }} words */
      async done({ tags }) {
        for (const deliveryTag of tags) inbox.ack(/** @type {any} */ ({ fields: { deliveryTag } }))
        unread -= tags.length
        if (unread > 0) return
        caughtUp.set(me, Date.now())
        if (!letters.isKnown(me)) return
        const { messageCount } = await inbox.checkQueue(queueOf(me))
        if (messageCount === 0) await letters.forget(me)
      },
    }
  }

  /** @param {import('ws').WebSocket} socket @param {import('./isHonest.mjs').Sender} sender */
  function serve(socket, sender) {
    // A letter that is too long or malformed closes the line by itself.
    socket.on('error', () => {})
    const desk = attend(socket, sender)
    // One after the other, or letters would overtake each other.
    let last = desk.then(() => socket.send(JSON.stringify({ ready: sender.id })))
    last.catch(() => socket.close(1013))
    let waiting = 0
    const isOver = () => {
      if (waiting-- === mostWords) socket.resume()
    }
    socket.on('message', (data) => {
      if (++waiting === mostWords) socket.pause()
      last = last.then(async () => {
        const { ask, do: what, ...words } = JSON.parse(String(data))
        const work = /** @type {Record<string, (words: any) => Promise<any>>} */ (await desk)
        const answer = Object.hasOwn(work, what) && (await work[what]?.(words))
        Promise.resolve(answer?.routed ?? answer).then((is) => {
          isOver()
          if (ask) socket.send(JSON.stringify({ ask, is }))
        })
      })
      last.catch(() => socket.close(1013))
    })
    // Browsers answer by themselves, also for a page in the background.
    let isThere = true
    socket.on('pong', () => (isThere = true))
    const beat = setInterval(() => {
      if (!isThere) return socket.terminate()
      isThere = false
      socket.ping()
    }, 20_000)
    lines.set(sender.id, (lines.get(sender.id) ?? 0) + 1)
    socket.on('close', () => {
      clearInterval(beat)
      lines.set(sender.id, (lines.get(sender.id) ?? 1) - 1)
    })
  }

  return {
    /** @type {(request: import('node:http').IncomingMessage, socket: import('node:stream').Duplex, head: Buffer) => void} */
    upgrade(request, socket, head) {
      // Whoever breaks off, also while being refused, ends nothing but their own line.
      socket.on('error', () => {})
      const account = caller(request)
      // Cookies come with other sites' pages too, so ask whose page this is.
      const isOwnPage = request.headers.origin?.replace(/^https?:\/\//, '') === request.headers.host
      if (!account || !isOwnPage || (lines.get(account.id) ?? 0) >= mostLines)
        return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n', () => socket.destroy())
      server.handleUpgrade(request, socket, head, (line) => serve(line, account))
    },

    /**
     * Whom of these people a letter may reach from this sender.
     * @param {import('./isHonest.mjs').Sender} sender @param {string[]} users @param {any} envelope
     */
    readersOf(sender, users, envelope) {
      const group = groups.get(envelope?.user?.groupID)
      const mayRead = (/** @type {string} */ user) =>
        (!group || group.members.includes(user)) && isHonest(sender, group?.id ?? user, envelope, group)
      const others = envelope ? joined(users).filter((user) => user !== sender.id && isUser(user)) : []
      return others.filter(mayRead)
    },

    /** Whether a page of theirs is connected. It may sleep all the same, and then takes nothing in. */
    isConnected: (/** @type {string} */ user) => receivers.has(user),

    /** Until when somebody has taken in all that came. */
    readUntil: (/** @type {string} */ user) =>
      receivers.get(user)?.isBehind() === false ? Date.now() : (caughtUp.get(user) ?? 0),

    /** Answers as the broker's management interface. Whether somebody receives may be asked of all, the rest of oneself. */
    async manage(/** @type {string} */ method, /** @type {string} */ question, /** @type {string} */ me) {
      const path = decodeURIComponent(question.split('?')[0] ?? '')
      const receiver = receivers.get(me)
      if (method === 'DELETE') {
        if (path !== `/api/connections/${me}` || !receiver) return undefined
        closed.set(me, receiver.device)
        setTimeout(() => closed.delete(me), 10_000).unref()
        return receiver.close()
      }
      const user = /\/Message_(\d+)$/.exec(path)?.[1] ?? ''
      if (path.startsWith('/api/bindings/')) {
        const known = groups
          .all()
          .filter(({ members, invited }) => members.includes(user) && joined(members, invited).includes(me))
        return known.map(({ id }) => ({ routing_key: id }))
      }
      if (!isUser(user)) return {}
      const own = receiver && { consumer_tag: receiver.device, channel_details: { connection_name: me } }
      return { consumers: receivers.has(user) ? 1 : 0, consumer_details: own && user === me ? [own] : [] }
    },
  }
}
