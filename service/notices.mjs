import { createHmac } from 'node:crypto'
import { noticeOf } from '../src/conversation/noticeOf.js'
import { jsonOf, Refusal, wordOf } from './answers.mjs'
import { noticePost } from './noticePost.mjs'
import { perDay } from './perDay.mjs'
import { encryptFor, senderOf } from './webPush.mjs'

/**
 * Devices of an account that want notices, each by the address that its browser's maker has given it. A new password
 * ends that as it ends sessions: `salt` is the one of the password with which the device was logged in.
 * @typedef {{ address: string, p256dh: string, auth: string, salt: string }} Device
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<{ id: string, devices: Device[] }>>>} Devices
 */

/** Nobody can make this server call any other one. */
const pushServices =
  /^(fcm\.googleapis\.com|[\w.-]+\.(push\.services\.mozilla|push\.apple|notify\.windows)\.com)$/
const longestAddress = 2000
const mostDevices = 10
/** That one account causes in a day, one for each reader of a letter. */
const mostNotices = 50_000
/** Signs of a notice; the rest stands in the conversation. */
const [longestTitle, longestText] = [60, 500]
/** Milliseconds in which an open page tells its user itself, also one that has just lost its line. */
const patience = 20_000

const isPushService = (/** @type {string} */ address) => {
  if (address.length > longestAddress || !URL.canParse(address)) return false
  const { protocol, hostname, port, username, password } = new URL(address)
  return protocol === 'https:' && !(port || username || password) && pushServices.test(hostname)
}

const isReadable = (/** @type {{ p256dh: string, auth: string }} */ keys) => {
  try {
    return Buffer.from(keys.auth, 'base64url').length === 16 && encryptFor(keys, '').length > 0
  } catch {
    return false
  }
}

const cut = (/** @type {string} */ text, /** @type {number} */ most) => [...text].slice(0, most).join('')

/**
 * Tells people of letters while Quorvi is closed on their devices, or asleep.
 * @param {Devices} records
 * @param {import('./accounts.mjs').Accounts} accounts
 * @param {string} key
 * @param {Pick<ReturnType<typeof import('./chat.mjs').chat>, 'readersOf' | 'isConnected' | 'readUntil'>} chat
 * @param {ReturnType<typeof import('./friendLists.mjs').friendLists>} takers
 */
export function noticeDesk(records, accounts, key, chat, takers) {
  const sender = senderOf(key)
  const sent = perDay(mostNotices)
  /** Open pages come back to a service that has just started. */
  const begun = Date.now()
  const post = noticePost(tell, chat.readUntil)
  const devicesOf = (/** @type {string} */ id) => {
    const salt = accounts.get(id)?.salt
    return records.get(id)?.devices.filter((device) => device.salt === salt) ?? []
  }
  async function forget(/** @type {string} */ id, /** @type {string} */ address) {
    const devices = records.get(id)?.devices ?? []
    const others = devices.filter((device) => device.address !== address)
    if (others.length === devices.length) return
    await (others.length > 0 ? records.put({ id, devices: others }) : records.remove(id))
  }

  /** @param {import('./noticePost.mjs').Notice} notice */
  async function tell({ user, address, talk, content, site }) {
    const device = devicesOf(user).find((one) => one.address === address)
    // It has gone to somebody else meanwhile.
    if (!device) return 200
    const answer = await fetch(address, {
      method: 'POST',
      redirect: 'manual',
      headers: {
        TTL: '86400',
        Urgency: 'high',
        // Whoever was away for a night hears of each conversation once. Its name is nobody else's business.
        Topic: createHmac('sha256', key).update(talk).digest('base64url').slice(0, 32),
        'Content-Encoding': 'aes128gcm',
        Authorization: sender.passFor(address, site),
      },
      body: encryptFor(device, content),
      signal: AbortSignal.timeout(20_000),
    })
    await answer.body?.cancel()
    if (answer.status !== 404 && answer.status !== 410) return answer.status
    // It wants none any more.
    await forget(user, address).catch(({ message }) => console.warn(`A device stays known: ${message}`))
    return 200
  }

  return {
    close: post.close,
    sender: () => ({ key: sender.publicKey }),

    /** @param {import('./accounts.mjs').Account} me @param {import('./service.mjs').Call} call */
    async add(me, { request }) {
      const said = /** @type {any} */ (await jsonOf(request))
      const [address, p256dh, auth] = [said?.endpoint, said?.keys?.p256dh, said?.keys?.auth].map(wordOf)
      // Whoever is logged in as somebody else meanwhile would hear of their letters.
      if (wordOf(said?.alias) !== me.id) throw new Refusal(403, 'Another account is logged in')
      if (!isPushService(address) || !isReadable({ p256dh, auth }))
        throw new Refusal(400, 'This is no address for notices')
      const device = { address, p256dh, auth, salt: me.salt }
      // Each device says it again and again.
      if (devicesOf(me.id).some((known) => JSON.stringify(known) === JSON.stringify(device)))
        return { succeed: true }
      for (const { id } of records.all()) if (id !== me.id) await forget(id, address)
      const others = devicesOf(me.id).filter((known) => known.address !== address)
      await records.put({ id: me.id, devices: [...others, device].slice(-mostDevices) })
      return { succeed: true }
    },

    /**
     * Nobody is told what the sender may not write to them.
     * @param {import('./accounts.mjs').Account} me
     * @param {import('./service.mjs').Call} call
     */
    async push(me, { request }) {
      const said = /** @type {any} */ (await jsonOf(request))
      const { envelope } = said ?? {}
      const named = Array.isArray(said?.audience?.alias) ? said.audience.alias.map(wordOf) : []
      const readers = chat.readersOf(me, named, envelope).filter((user) => devicesOf(user).length > 0)
      const notice = readers.length > 0 && noticeOf(envelope)
      if (!notice) return { notified: 0 }
      const talk = envelope.user.groupID
      const users = await takers(readers, me.id, talk)
      if (!sent.take(me.id, users.length)) return { notified: 0 }
      const content = JSON.stringify({
        title: cut(wordOf(notice.title), longestTitle) || me.nickname,
        body: cut(notice.text, longestText),
        tag: talk,
        letter: `${me.id} ${Number(envelope.time)}`,
      })
      const since = Date.now()
      const site = `https://${request.headers.host}`
      for (const user of users) {
        const wasHere = Math.max(chat.readUntil(user), begun)
        const isHere = chat.isConnected(user) || since - wasHere < patience
        const due = isHere ? since + patience : since
        for (const { address } of devicesOf(user))
          post.take({ user, address, talk, content, site, since, due })
      }
      return { notified: users.length }
    },
  }
}
