import { createHmac, randomBytes } from 'node:crypto'
import { isSame } from './codes.mjs'
import { comesByHttps } from './comesByHttps.mjs'

/**
 * A session that somebody has ended before its time, which is kept until then.
 * @typedef {{ id: string, until: number }} EndedSession
 * @typedef {import('./accounts.mjs').Account} Account
 * @typedef {import('node:http').IncomingMessage} Request
 */

const day = 24 * 3600 * 1000

/**
 * Who is logged in. A session is a signed cookie, so it outlives a restart of the service.
 * @param {import('./accounts.mjs').Accounts} accounts
 * @param {Awaited<ReturnType<typeof import('./records.mjs').openRecords<EndedSession>>>} ended
 * @param {string} key signs them
 */
export async function sessionDesk(accounts, ended, key) {
  const isOver = (/** @type {EndedSession} */ { until }) => until < Date.now()
  await Promise.all(ended.all().map((session) => isOver(session) && ended.remove(session.id)))

  /** A new password ends the sessions of the old one. @param {Account} account @param {string} session */
  const proofOf = ({ id, hash }, session) =>
    createHmac('sha256', key).update(`${id}.${session}.${hash}`).digest('base64url')

  /** @param {Request} request */
  function read({ headers }) {
    const cookie = /(?:^|; )quorvi=(\d+)\.([\da-f]+)\.(\d+)\.([\w-]+)/.exec(headers.cookie ?? '')
    const [, id = '', session = '', until = '', proof = ''] = cookie ?? []
    const account = accounts.get(id)
    const isGood =
      account &&
      isSame(proofOf(account, `${session}.${until}`), proof) &&
      Number(until) > Date.now() &&
      !ended.get(session)
    return isGood ? { account, session } : undefined
  }

  return {
    /** Whose call this is. @param {Request} request */
    caller: (request) => read(request)?.account,

    /** The cookie of a session. Who logs in again goes on with the same one. @param {Account} account @param {Request} request */
    begin(account, request) {
      const before = read(request)
      const session = before?.account === account ? before.session : randomBytes(12).toString('hex')
      const lasting = `${session}.${Date.now() + day}`
      const text = `${account.id}.${lasting}.${proofOf(account, lasting)}`
      return `quorvi=${text}; Path=/online; HttpOnly; SameSite=Strict; Max-Age=${day / 1000}${comesByHttps(request) ? '; Secure' : ''}`
    },

    /** Also for whoever has a copy of the cookie. Answers what takes it off the device. @param {Request} request */
    async end(request) {
      const before = read(request)
      if (before) await ended.put({ id: before.session, until: Date.now() + day })
      return 'quorvi=; Path=/online; HttpOnly; SameSite=Strict; Max-Age=0'
    },
  }
}
