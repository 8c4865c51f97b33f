import { createHmac, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto'

/**
 * @typedef {{ id: string, nickname: string, email: string, phoneNumber: string, salt: string, hash: string }} Account
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<Account>>>} Accounts
 */

const day = 24 * 3600 * 1000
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

/**
 * Who may log in, and who is. A session is a signed cookie, so it outlives a restart of the service.
 * @param {Accounts} accounts
 * @param {string} key signs the sessions
 */
export function accountDesk(accounts, key) {
  const sign = (/** @type {string} */ text) => createHmac('sha256', key).update(text).digest('base64url')
  /** @type {Map<string, { failures: number, until: number }>} */
  const guesses = new Map()
  /**
   * Devices log in again every minute: with a session and the same password that needs no slow hash.
   * @type {Map<string, string>}
   */
  const lately = new Map()

  /** By nickname, e-mail address or phone number. */
  const find = (/** @type {string} */ name) =>
    name
      ? accounts
          .all()
          .find(({ nickname, email, phoneNumber }) => [nickname, email, phoneNumber].includes(name))
      : undefined

  /** Whose call this is. */
  function caller(/** @type {import('node:http').IncomingMessage} */ request) {
    const cookie = /(?:^|; )quorvi=(\d+)\.(\d+)\.([\w-]+)/.exec(request.headers.cookie ?? '')
    const [, id = '', until = '', proof = ''] = cookie ?? []
    return isSame(sign(`${id}.${until}`), proof) && Number(until) > Date.now() ? accounts.get(id) : undefined
  }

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
      if (Object.values(who).some(find)) return undefined
      // Digits only: ids end the ids of groups after a "_", and notices read them as numbers.
      let id = ''
      do id = String(randomInt(10_000_000, 99_999_999))
      while (accounts.get(id))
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
      const proof = sign(`${account?.hash} ${password}`)
      if (account && caller(request) === account && isSame(lately.get(account.id) ?? '', proof))
        return account
      const guesser = `${request.socket.remoteAddress} ${name}`
      const guess = guesses.get(guesser) ?? { failures: 0, until: 0 }
      if (Date.now() < guess.until) return 'wait'
      // Counted before the slow hash, so that many guesses at once don't slip through. Unknown names take as long.
      guess.failures++
      guess.until = guess.failures < 5 ? 0 : Date.now() + Math.min(900, 2 ** (guess.failures - 4)) * 1000
      guesses.set(guesser, guess)
      if (guesses.size > 10_000) guesses.delete([...guesses.keys()][0] ?? '')
      const isRight = isSame(await hash(password, account?.salt ?? ''), account?.hash ?? '')
      if (!account || !isRight) return 'wrong'
      guesses.delete(guesser)
      lately.set(account.id, proof)
      return account
    },

    /** The cookie of a session that begins now. */
    session(/** @type {string} */ id) {
      const text = `${id}.${Date.now() + day}`
      return `quorvi=${text}.${sign(text)}; Path=/online; HttpOnly; SameSite=Strict; Max-Age=${day / 1000}`
    },
    noSession: 'quorvi=; Path=/online; HttpOnly; SameSite=Strict; Max-Age=0',
  }
}
