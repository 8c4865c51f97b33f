import { connect } from 'amqplib'
import { WebSocketServer } from 'ws'
import { isGroup, isHonest, makerOf } from './isHonest.mjs'

const exchange = 'message.group'
const invitation = 21
const position = 11
/** @type {Omit<import('./isHonest.mjs').Group, 'id'>} */
const nobody = { members: [], invited: [], gone: [] }
const queueOf = (/** @type {string} */ user) => `Message_${user}`

/**
 * Joins pages to the message broker. Each page has a connection of its own there, which lives exactly as long as its
 * WebSocket: whatever breaks on either side, the page connects anew and gets again what it hasn't handled.
 * @param {{
 *   caller: (request: import('node:http').IncomingMessage) => { id: string } | undefined,
 *   isUser: (id: string) => boolean,
 *   groups: Groups,
 *   startChat: () => Promise<{ address: string }>,
 * }} service
 * @typedef {import('./isHonest.mjs').Group} Group
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<Group>>>} Groups
 */
export function chat({ caller, isUser, groups, startChat }) {
  const server = new WebSocketServer({ noServer: true, maxPayload: 2 ** 20 })
  /** Who receives where. @type {Map<string, { device: string, close: () => Promise<unknown> }>} */
  const receivers = new Map()
  /** Whose queue is known to be there. @type {Set<string>} */
  const present = new Set()
  /** Also for somebody who never came yet. */
  async function makeQueue(/** @type {import('amqplib').Channel} */ channel, /** @type {string} */ user) {
    if (!present.has(user)) await channel.assertQueue(queueOf(user), { durable: true })
    present.add(user)
  }

  /** @param {import('ws').WebSocket} socket @param {string} me */
  async function attend(socket, me) {
    const hangUp = () => socket.close(1013)
    const line = await connect((await startChat()).address, { clientProperties: { connection_name: me } })
    const ended = new Promise((resolve) => line.on('error', () => {}).on('close', resolve))
    const close = () => {
      line.close().catch(() => {})
      return ended
    }
    ended.then(hangUp)
    socket.on('close', close)
    if (socket.readyState !== socket.OPEN) await close()
    const out = await line.createConfirmChannel()
    const inbox = await line.createChannel()
    for (const channel of [out, inbox]) channel.on('error', () => {}).on('close', hangUp)
    const unrouted = new Set()
    out.on('return', ({ properties }) => unrouted.add(properties.messageId))
    await out.assertExchange(exchange, 'direct', { durable: true })
    await makeQueue(out, me)

    return {
      /** True once the broker keeps it in every queue it is meant for. @param {{ id: string, to: string, text: string }} letter */
      async send({ id, to, text }) {
        const envelope = JSON.parse(text)
        const { type, coworkId } = envelope.message ?? {}
        if (!(isGroup(to) || isUser(to)) || !isHonest(me, to, envelope, groups.get(to))) return false
        const cowork = type === invitation && makerOf(coworkId) === me && groups.get(coworkId)
        if (cowork) {
          const guests = groups.get(to)?.members ?? [to]
          await groups.put({ ...cowork, invited: [...cowork.invited, ...guests] })
        }
        if (!isGroup(to)) await makeQueue(out, to)
        const isPassing = envelope.type === 3 && type === position
        const messageId = `${me} ${id}`
        const options = {
          messageId,
          mandatory: true,
          persistent: !isPassing,
          expiration: isPassing ? 10_000 : undefined,
        }
        const [post, key] = isGroup(to) ? [exchange, to] : ['', queueOf(to)]
        let tell = (/** @type {boolean} */ _is) => {}
        const routed = new Promise((resolve) => {
          tell = resolve
        })
        // Unanswered, the page sends it again under the same id.
        out.publish(post, key, Buffer.from(text), options, (error) =>
          error ? hangUp() : tell(!unrouted.delete(messageId)),
        )
        // The next one may go out before this one is confirmed, but not before it is on its way.
        return { routed }
      },

      /** @param {{ users: string[], group: string }} words */
      async declare({ users, group: id }) {
        const group = groups.get(id) ?? { id, ...nobody }
        const isMaker = makerOf(id) === me
        const comesInvited = group.invited.includes(me) && users.every((user) => user === me)
        const mayAdd = isMaker || group.members.includes(me) || comesInvited
        if (!isGroup(id) || !mayAdd || !users.every(isUser)) return false
        for (const user of users) {
          // Members send the list they know, so one that is behind would bring back who was removed.
          const isBack = group.gone.includes(user) && !isMaker && user !== me
          if (group.members.includes(user) || isBack) continue
          await makeQueue(out, user)
          await out.bindQueue(queueOf(user), exchange, id)
          const now = groups.get(id) ?? group
          await groups.put({
            ...now,
            members: [...now.members, user],
            gone: now.gone.filter((one) => one !== user),
          })
        }
        return true
      },

      /** @param {{ user: string, group: string }} words */
      async exit({ user, group: id }) {
        const group = groups.get(id)
        if (!group || (user !== me && makerOf(id) !== me)) return false
        await out.unbindQueue(queueOf(user), exchange, id)
        const members = group.members.filter((member) => member !== user)
        await (members.length > 0
          ? groups.put({ ...group, members, gone: [...group.gone, user] })
          : groups.remove(id))
        return true
      },

      /**
       * False when another device of this account receives. The same device, after a break, takes over from itself.
       * @param {{ device: string }} words
       */
      async receive({ device }) {
        const other = receivers.get(me)
        if (other?.close === close) return true
        if (other && other.device !== device) return false
        await other?.close()
        receivers.set(me, { device, close })
        ended.then(() => receivers.get(me)?.close === close && receivers.delete(me))
        const deliver = (/** @type {import('amqplib').ConsumeMessage | null} */ letter) =>
          letter
            ? socket.send(
                JSON.stringify({
                  tag: letter.fields.deliveryTag,
                  id: letter.properties.messageId,
                  message: String(letter.content),
                }),
              )
            : hangUp()
        await inbox.prefetch(50)
        await inbox.consume(queueOf(me), deliver, { exclusive: true, consumerTag: device })
        return true
      },

      /** @param {{ tag: number }} words */
      async done({ tag }) {
        inbox.ack(/** @type {any} */ ({ fields: { deliveryTag: tag } }))
      },
    }
  }

  /** @param {import('ws').WebSocket} socket @param {string} me */
  function serve(socket, me) {
    const desk = attend(socket, me)
    // One after the other, or letters would overtake each other.
    let last = desk.then(() => socket.send(JSON.stringify({ ready: me })))
    last.catch(() => socket.close(1013))
    socket.on('message', (data) => {
      last = last.then(async () => {
        const { ask, do: what, ...words } = JSON.parse(String(data))
        const work = /** @type {Record<string, (words: any) => Promise<any>>} */ (await desk)
        const answer = Object.hasOwn(work, what) && (await work[what]?.(words))
        if (ask)
          Promise.resolve(answer?.routed ?? answer).then((is) => socket.send(JSON.stringify({ ask, is })))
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
    socket.on('close', () => clearInterval(beat))
  }

  return {
    /** @type {(request: import('node:http').IncomingMessage, socket: import('node:stream').Duplex, head: Buffer) => void} */
    upgrade(request, socket, head) {
      const account = caller(request)
      // Cookies come with other sites' pages too, so ask whose page this is.
      const isOwnPage = request.headers.origin?.replace(/^https?:\/\//, '') === request.headers.host
      if (!account || !isOwnPage) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
      server.handleUpgrade(request, socket, head, (line) => serve(line, account.id))
    },

    /** The questions of the broker's management interface, each user's about what is theirs. */
    async manage(/** @type {string} */ method, /** @type {string} */ path, /** @type {string} */ me) {
      const user = /\/Message_(\d+)$/.exec(path)?.[1] ?? ''
      const receiver = receivers.get(user)
      if (method === 'DELETE')
        return path === `/api/connections/${me}` ? receivers.get(me)?.close() : undefined
      if (path.startsWith('/api/bindings/')) {
        const coworks = groups
          .all()
          .filter(({ id, members }) => id.startsWith('Group_Cowork_') && members.includes(user))
        return coworks.map(({ id }) => ({ routing_key: id }))
      }
      const details = receiver
        ? [{ consumer_tag: receiver.device, channel_details: { connection_name: user } }]
        : []
      return { consumers: details.length, ...(user === me && { consumer_details: details }) }
    },
  }
}
