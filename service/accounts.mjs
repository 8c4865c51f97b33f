import { createHmac, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto'
import { countGuesses } from './guesses.mjs'
import { publishers } from './publishedFile.mjs'

/**
 * @typedef {{ id: string, nickname: string, email: string, phoneNumber: string, salt: string, hash: string }} Account
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<Account>>>} Accounts
 */

const hour = 3600 * 1000
const day = 24 * hour
const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 2 ** 26 }

/** @returns {Promise<string>} */
const hash = (/** @type {string} */ password, /** @type {string} */ salt) =>
  new Promise((resolve, reject) =>
    scrypt(password.normalize(), salt, 32, cost, (error, key) =>
      error ? reject(error) : resolve(key.toString('hex')),
    ),
  )
const isSame = (/** @type {string} */ a, /** @type {string} */ b) =>
  a.length === b.length && timingSafeEqual(Buffer.from(a), Buffer.from(b))
const sign = (/** @type {string} */ key, /** @type {string} */ text) =>
  createHmac('sha256', key).update(text).digest('base64url')

/** So many digits that follow from the text and that nobody else can know: codes are typed on the keypad of a phone. */
function digits(/** @type {string} */ key, /** @type {string} */ text, /** @type {number} */ count) {
  const number = createHmac('sha256', key).update(text).digest().readBigUInt64BE()
  return String(number % 10n ** BigInt(count)).padStart(count, '0')
}

/** Who runs the service gives it to the team. */
export const teamCode = (/** @type {string} */ key) => digits(key, 'team', 8)

/** Good once, until the next full hour but one. @param {string} key @param {Account} account */
export const oneTimeCode = (key, { id, hash }, at = Date.now()) =>
  digits(key, `password ${id} ${hash} ${Math.floor(at / hour)}`, 10)

const plain = (/** @type {string} */ name) => name.normalize().trim().toLowerCase()

/** By nickname, e-mail address or phone number. @param {Account[]} accounts @param {string} name */
export const findAccount = (accounts, name) =>
  plain(name)
    ? accounts.find(({ nickname, email, phoneNumber }) =>
        [nickname, email, phoneNumber].some((known) => plain(known) === plain(name)),
      )
    : undefined

/**
 * Who may log in, and who is. A session is a signed cookie, so it outlives a restart of the service.
 * @param {Accounts} accounts
 * @param {string} key signs the sessions
 */
export function accountDesk(accounts, key) {
  const guesses = countGuesses()
  /**
   * Devices log in again every minute: with a session and the same password that needs no slow hash.
   * @type {Map<string, string>}
   */
  const lately = new Map()
  const find = (/** @type {string} */ name) => findAccount(accounts.all(), name)
  /** Data are looked for by the id of their owner as well as by the nickname, so neither may be somebody else's. */
  const isTaken = (/** @type {string} */ name) =>
    Boolean(find(name) || accounts.get(plain(name))) || Object.values(publishers).includes(plain(name))
  /** A new password ends the sessions of the old one. @param {Account} account @param {string} until */
  const proofOf = ({ id, hash }, until) => sign(key, `${id}.${until}.${hash}`)

  /** Whose call this is. */
  function caller(/** @type {import('node:http').IncomingMessage} */ request) {
    const cookie = /(?:^|; )quorvi=(\d+)\.(\d+)\.([\w-]+)/.exec(request.headers.cookie ?? '')
    const [, id = '', until = '', proof = ''] = cookie ?? []
    const account = accounts.get(id)
    return account && isSame(proofOf(account, until), proof) && Number(until) > Date.now()
      ? account
      : undefined
  }

  /** @param {import('node:http').IncomingMessage} request */
  const isSecure = ({ socket }) => ('encrypted' in socket ? '; Secure' : '')

  return {
    find,
    caller,

    /**
     * Undefined: one of the names is taken.
     * @param {Omit<Account, 'id' | 'salt' | 'hash'> & { password: string }} wanted
     */
    async register({ password, ...who }) {
      const salt = randomBytes(16).toString('hex')
      const secret = await hash(password, salt)
      if (Object.values(who).some(isTaken)) return undefined
      // Digits only: ids end the ids of groups after a "_", and notices read them as numbers.
      let id = ''
      do id = String(randomInt(10_000_000, 99_999_999))
      while (isTaken(id))
      const account = { id, ...who, salt, hash: secret }
      await accounts.put(account)
      return account
    },

    /**
     * @param {string} name
     * @param {string} password
     * @param {import('node:http').IncomingMessage} request
     * @returns {Promise<Account | 'wrong' | 'wait'>}
     */
    async logIn(name, password, request) {
      const account = find(name)
      const proof = sign(key, `${account?.hash} ${password}`)
      if (account && caller(request) === account && isSame(lately.get(account.id) ?? '', proof))
        return account
      const guesser = `${request.socket.remoteAddress} ${plain(name)}`
      if (!guesses.mayTry(guesser)) return 'wait'
      // Unknown names take as long.
      const isRight = isSame(await hash(password, account?.salt ?? ''), account?.hash ?? '')
      if (!account || !isRight) return 'wrong'
      guesses.forgive(guesser)
      lately.set(account.id, proof)
      return account
    },

    /**
     * Sets a forgotten password anew.
     * @param {string} name
     * @param {string} code
     * @param {string} password
     * @returns {Promise<'changed' | 'wrong' | 'wait'>}
     */
    async changePassword(name, code, password) {
      const account = find(name)
      // Also from many places at once.
      if (!guesses.mayTry(`code ${plain(name)}`)) return 'wait'
      const codes = account ? [0, hour].map((ago) => oneTimeCode(key, account, Date.now() - ago)) : []
      if (!account || !codes.some((known) => isSame(known, code.replace(/\s/g, '')))) return 'wrong'
      const salt = randomBytes(16).toString('hex')
      const secret = await hash(password, salt)
      // Somebody else may have used the code meanwhile.
      if (accounts.get(account.id) !== account) return 'wrong'
      await accounts.put({ ...account, salt, hash: secret })
      guesses.forgive(`code ${plain(name)}`)
      return 'changed'
    },

    /** The cookie of a session that begins now. @param {Account} account @param {import('node:http').IncomingMessage} request */
    session(account, request) {
      const until = String(Date.now() + day)
      const text = `${account.id}.${until}.${proofOf(account, until)}`
      return `quorvi=${text}; Path=/online; HttpOnly; SameSite=Strict; Max-Age=${day / 1000}${isSecure(request)}`
    },
    noSession: 'quorvi=; Path=/online; HttpOnly; SameSite=Strict; Max-Age=0',
  }
}
