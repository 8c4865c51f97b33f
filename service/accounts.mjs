import { createHmac, randomBytes, randomInt } from 'node:crypto'
import { publishers } from '../src/constants/publishers.js'
import { isSame, oneTimeCode } from './codes.mjs'
import { countGuesses } from './guesses.mjs'
import { looksOf } from './looksOf.mjs'
import { secretHash } from './secretHash.mjs'

/**
 * @typedef {{ id: string, nickname: string, email: string, phoneNumber: string, salt: string, hash: string }} Account
 * @typedef {Awaited<ReturnType<typeof import('./records.mjs').openRecords<Account>>>} Accounts
 * @typedef {import('node:http').IncomingMessage} Request
 */

const hour = 3600 * 1000

/** Some scripts write with one sign what others do with a few letters: signs count, as people count them. */
export const isLongEnough = (/** @type {string} */ password) => [...password.normalize()].length >= 8

const plain = (/** @type {string} */ name) => name.normalize().trim().toLowerCase()

/** By nickname, e-mail address or phone number. @param {Account[]} accounts @param {string} name */
export function findAccount(accounts, name) {
  // Strangers can send a long one.
  const wanted = plain(name)
  if (!wanted) return undefined
  return accounts.find(({ nickname, email, phoneNumber }) =>
    [nickname, email, phoneNumber].some((known) => plain(known) === wanted),
  )
}

/**
 * Who may log in.
 * @param {Accounts} accounts
 * @param {Pick<Awaited<ReturnType<typeof import('./sessions.mjs').sessionDesk>>, 'caller'>} sessions
 * @param {string} key signs codes
 * @param {(request: Request) => string} addressOf
 */
export function accountDesk(accounts, sessions, key, addressOf) {
  /** By account and address, so that nobody locks somebody else out. Names that nobody has count for their address alone. */
  const guesses = countGuesses()
  /** The same for codes, and of each account from everywhere: whoever has many addresses can't guess forever. */
  const [codeGuesses, allCodeGuesses] = [countGuesses(), countGuesses(1000)]
  /**
   * Devices log in again every minute: with a session and the same password that needs no slow hash.
   * @type {Map<string, string>}
   */
  const lately = new Map()
  const find = (/** @type {string} */ name) => findAccount(accounts.all(), name)
  const guesserOf = (/** @type {Request} */ request, /** @type {Account | undefined} */ account) =>
    `${addressOf(request)} ${account?.id ?? ''}`
  /** Data are looked for by the id of their owner as well as by the nickname, so neither may be somebody else's. */
  const isTaken = (/** @type {string} */ name) =>
    Boolean(find(name) || accounts.get(plain(name))) || Object.values(publishers).includes(plain(name))
  const looksTaken = (/** @type {string} */ name) => {
    const looks = looksOf(name)
    const known = [...accounts.all().map(({ nickname }) => nickname), ...Object.values(publishers)]
    return known.some((one) => looksOf(one) === looks)
  }

  /**
   * Answers the account as it is from now on; nothing when something else has changed it meanwhile.
   * @param {Account} account
   * @param {string} password
   */
  async function setPassword(account, password) {
    const salt = randomBytes(16).toString('hex')
    const hash = await secretHash(password, salt)
    if (accounts.get(account.id) !== account) return undefined
    const changed = { ...account, salt, hash }
    await accounts.put(changed)
    return changed
  }

  return {
    find,
    setPassword,

    /**
     * @param {Omit<Account, 'id' | 'salt' | 'hash'> & { password: string }} wanted
     * @returns {Promise<'registered' | 'taken' | 'looksTaken'>}
     */
    async register({ password, ...who }) {
      const salt = randomBytes(16).toString('hex')
      const hash = await secretHash(password, salt)
      if (Object.values(who).some(isTaken)) return 'taken'
      if (looksTaken(who.nickname)) return 'looksTaken'
      // Digits only: ids end the ids of groups after a "_", and notices read them as numbers.
      let id = ''
      do id = String(randomInt(10_000_000, 99_999_999))
      while (isTaken(id))
      await accounts.put({ id, ...who, salt, hash })
      return 'registered'
    },

    /**
     * @param {string} name
     * @param {string} password
     * @param {Request} request
     * @returns {Promise<Account | 'wrong' | 'wait'>}
     */
    async logIn(name, password, request) {
      const account = find(name)
      const proof = createHmac('sha256', key).update(`${account?.hash} ${password}`).digest('base64url')
      if (account && sessions.caller(request) === account && isSame(lately.get(account.id) ?? '', proof))
        return account
      const guesser = guesserOf(request, account)
      if (!guesses.mayTry(guesser)) return 'wait'
      // Unknown names take as long.
      const isRight = isSame(await secretHash(password, account?.salt ?? ''), account?.hash ?? '')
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
     * @param {Request} request
     * @returns {Promise<'changed' | 'wrong' | 'wait'>}
     */
    async changePassword(name, code, password, request) {
      const account = find(name)
      if (!account) return guesses.mayTry(guesserOf(request, account)) ? 'wrong' : 'wait'
      const guesser = guesserOf(request, account)
      if (!codeGuesses.mayTry(guesser) || !allCodeGuesses.mayTry(account.id)) return 'wait'
      const codes = [0, hour].map((ago) => oneTimeCode(key, account, Date.now() - ago))
      if (!codes.some((known) => isSame(known, code.replace(/\s/g, '')))) return 'wrong'
      // Somebody else may have used the code meanwhile.
      if (!(await setPassword(account, password))) return 'wrong'
      allCodeGuesses.forgive(account.id)
      for (const each of [codeGuesses, guesses]) each.forgive(guesser)
      return 'changed'
    },
  }
}
