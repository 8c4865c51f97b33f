import { scrypt } from 'node:crypto'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 2 ** 26 }
/** More at a time would take all the threads that files are read with, and every other answer would wait. */
const atOnce = 2
let running = 0
/** @type {(() => void)[]} */
const waiting = []

/** What is kept in place of a password. It is slow, so that nobody who gets hold of it can guess. @returns {Promise<string>} */
export async function secretHash(/** @type {string} */ password, /** @type {string} */ salt) {
  if (running === atOnce) await new Promise((go) => waiting.push(() => go(undefined)))
  else running++
  try {
    return await new Promise((resolve, reject) =>
      scrypt(password.normalize(), salt, 32, cost, (error, key) =>
        error ? reject(error) : resolve(key.toString('hex')),
      ),
    )
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}
