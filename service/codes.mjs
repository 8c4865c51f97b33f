import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const hour = 3600 * 1000

/** Takes as long wherever they differ. */
export function isSame(/** @type {string} */ text, /** @type {string} */ other) {
  const [one, two] = [Buffer.from(text), Buffer.from(other)]
  return one.length === two.length && timingSafeEqual(one, two)
}

/** So many digits that follow from the text and that nobody else can know: codes are typed on the keypad of a phone. */
function digits(/** @type {string} */ key, /** @type {string} */ text, /** @type {number} */ count) {
  const number = createHmac('sha256', key).update(text).digest().readBigUInt64BE()
  return String(number % 10n ** BigInt(count)).padStart(count, '0')
}

/** Good once, until the next full hour but one. @param {string} key @param {import('./accounts.mjs').Account} account */
export const oneTimeCode = (key, { id, hash }, at = Date.now()) =>
  digits(key, `password ${id} ${hash} ${Math.floor(at / hour)}`, 10)

/** Signs sessions and codes. A new one only ends those. */
export const keyOf = (/** @type {string} */ folder) => readFileSync(join(folder, 'key'), 'utf8')

/** A power cut may have left an empty file, and with an empty key anybody could sign. */
export function makeKey(/** @type {string} */ folder) {
  if (existsSync(join(folder, 'key')) && keyOf(folder).length >= 64) return
  writeFileSync(join(folder, 'key'), randomBytes(32).toString('hex'), { mode: 0o600, flush: true })
}
/** How often the team's code was made anew. */
const roundFile = (/** @type {string} */ folder) => join(folder, 'code')
const round = (/** @type {string} */ folder) =>
  existsSync(roundFile(folder)) ? Number(readFileSync(roundFile(folder), 'utf8')) : 0

/** Colleagues register with it. Who runs the service gives it to the team. */
export const teamCode = (/** @type {string} */ folder) =>
  digits(keyOf(folder), `team${round(folder) || ''}`, 8)

/** From now on the old one is good for nothing. The service may run meanwhile. */
export function newTeamCode(/** @type {string} */ folder) {
  const next = `${roundFile(folder)}.new`
  writeFileSync(next, String(round(folder) + 1), { mode: 0o600, flush: true })
  // A full disk leaves the last code, not the first.
  renameSync(next, roundFile(folder))
  return teamCode(folder)
}
