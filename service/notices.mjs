import { noticeOf } from '../src/conversation/noticeOf.js'
import { jsonOf, Refusal, wordOf } from './answers.mjs'
import { perDay } from './perDay.mjs'
import { encryptFor, senderOf } from './webPush.mjs'

/**
 * Devices of an account that want notices, each by the address that its browser's maker has given it.
 * @typedef {{ address: string, p256dh: string, auth: string, site: string }} Device
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<{ id: string, devices: Device[] }>>>} Devices
 */

/** Nobody can make this server call any other one. */
const pushServices =
  /^(fcm\.googleapis\.com|[\w.-]+\.(push\.services\.mozilla|push\.apple|notify\.windows)\.com)$/
const mostDevices = 10
const mostNotices = 5000
/** Letters of a notice; the rest stands in the conversation. */
const longestText = 600

const isPushService = (/** @type {string} */ address) => {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, port } = new URL(address)
  return protocol === 'https:' && port === '' && pushServices.test(hostname)
}

/**
 * Tells people of letters while Quorvi is closed on their devices.
 * @param {Devices} records
 * @param {string} key
 * @param {ReturnType<typeof import('./chat.mjs').chat>['away']} away
 */
export function noticeDesk(records, key, away) {
  const sender = senderOf(key)
  const sent = perDay(mostNotices)
  const devicesOf = (/** @type {string} */ id) => records.get(id)?.devices ?? []
  const without = (/** @type {string} */ id, /** @type {string} */ address) =>
    devicesOf(id).filter((device) => device.address !== address)

  /** @param {string} id @param {Device} device @param {string} text */
  async function tell(id, device, text) {
    const { address, site } = device
    const { status } = await fetch(address, {
      method: 'POST',
      redirect: 'error',
      headers: {
        TTL: '86400',
        Urgency: 'high',
        'Content-Encoding': 'aes128gcm',
        Authorization: sender.passFor(address, site),
      },
      body: encryptFor(device, text),
      signal: AbortSignal.timeout(20_000),
    })
    // It wants none any more.
    if (status === 404 || status === 410) await records.put({ id, devices: without(id, address) })
    else if (status >= 400) throw new Error(`${new URL(address).host} answers ${status}`)
  }

  return {
    sender: () => ({ key: sender.publicKey }),

    /** @param {import('./accounts.mjs').Account} me @param {import('./service.mjs').Call} call */
    async add(me, { request }) {
      const said = /** @type {any} */ (await jsonOf(request))
      const [address, p256dh, auth] = [said?.endpoint, said?.keys?.p256dh, said?.keys?.auth].map(wordOf)
      // Whoever is logged in as somebody else meanwhile would hear of their letters.
      if (wordOf(said?.alias) !== me.id) throw new Refusal(403, 'Another account is logged in')
      if (!isPushService(address) || !p256dh || !auth)
        throw new Refusal(400, 'This is no address for notices')
      const site = String(request.headers.origin ?? `https://${request.headers.host}`).replace(
        'http:',
        'https:',
      )
      for (const { id } of records.all())
        if (id !== me.id && devicesOf(id).length > without(id, address).length)
          await records.put({ id, devices: without(id, address) })
      const devices = [...without(me.id, address), { address, p256dh, auth, site }].slice(-mostDevices)
      await records.put({ id: me.id, devices })
      return { succeed: true }
    },

    /** Nobody is told what the sender may not write to them. @param {import('./accounts.mjs').Account} me @param {import('./service.mjs').Call} call */
    async push(me, { request }) {
      const said = /** @type {any} */ (await jsonOf(request))
      const alias = Array.isArray(said?.audience?.alias) ? said.audience.alias.map(wordOf) : []
      const users = away(me, alias, said?.envelope)
      const notice = users.length > 0 && noticeOf(said.envelope)
      if (!notice || !sent.take(me.id, users.length)) return { notified: 0 }
      const content = {
        title: notice.title || me.nickname,
        body: notice.text.slice(0, longestText),
        tag: said.envelope.user.groupID,
      }
      for (const id of users)
        for (const device of devicesOf(id))
          tell(id, device, JSON.stringify(content)).catch(({ message }) =>
            console.warn(`A device of ${id} hears of no letter: ${message}`),
          )
      return { notified: users.length }
    },
  }
}
