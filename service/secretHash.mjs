import { scrypt } from 'node:crypto'
import { inTurn } from './inTurn.mjs'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 2 ** 26 }
/** More at a time would take all the threads that files are read with, and every other answer would wait. */
const inLine = inTurn(2)

/** What is kept in place of a password. It is slow, so that nobody who gets hold of it can guess. @returns {Promise<string>} */
export const secretHash = (/** @type {string} */ password, /** @type {string} */ salt) =>
  inLine(
    () =>
      new Promise((resolve, reject) =>
        scrypt(password.normalize(), salt, 32, cost, (error, key) =>
          error ? reject(error) : resolve(key.toString('hex')),
        ),
      ),
  )
