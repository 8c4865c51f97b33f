import { appendFile, stat, truncate } from 'node:fs/promises'
import { jsonOf, Refusal, wordOf } from './answers.mjs'
import { inTurn } from './inTurn.mjs'
import { perDay } from './perDay.mjs'

/** Bytes. Reports need no account, and whoever sends too many of them must not fill the disk that all data lie on. */
const mostText = 20 * 2 ** 20
/** Of one sender in a day: a few long reports, so that nobody shuts out the others. */
const mostOfOne = 100_000

/**
 * Lines of others stand further in, so nobody can write a report in another's name; nor with letters that a terminal obeys, such
 * as the way back up.
 */
const further = (/** @type {unknown} */ text) =>
  wordOf(text)
    .slice(0, 10_000)
    .replace(/\r\n?|[\u2028\u2029]/g, '\n')
    .replace(/[^\P{Cc}\n\t]/gu, '')
    .replaceAll('\n', '\n    ')

/**
 * What people report, as a text for whoever runs the service.
 * @param {string} path
 * @param {(request: import('node:http').IncomingMessage) => string} addressOf
 */
export function feedbackDesk(path, addressOf) {
  const allowance = perDay(mostOfOne)
  const inLine = inTurn(1)

  async function keep(/** @type {string} */ sender, /** @type {string} */ report) {
    const size = await stat(path).then(
      (file) => file.size,
      () => 0,
    )
    if (size > mostText) throw new Refusal(507, 'Nobody has read the last reports')
    if (!allowance.take(sender, Buffer.byteLength(report))) throw new Refusal(429, 'No more reports today')
    try {
      await appendFile(path, report, { mode: 0o600 })
    } catch (error) {
      // A full disk may have taken half of it.
      await truncate(path, size)
      throw error
    }
  }

  /** @param {import('./accounts.mjs').Account | undefined} me @param {import('./service.mjs').Call} call */
  return async (me, { request }) => {
    const { problemItems, problemsDetail, contactWay } = /** @type {any} */ (await jsonOf(request)) ?? {}
    if (!Array.isArray(problemItems) || !wordOf(problemsDetail))
      throw new Refusal(400, 'There is nothing in it')
    const at = new Date().toISOString().slice(0, 16).replace('T', ' ')
    const kinds = problemItems.slice(0, 10).map((item) => `  ${further(item?.problemTitle)}`)
    const lines = [`${at} ${me?.nickname ?? 'without an account'}`, ...kinds]
    lines.push(`    ${further(problemsDetail)}`, `  Contact: ${further(contactWay)}`, '', '')
    await inLine(() => keep(me?.id ?? addressOf(request), lines.join('\n')))
    return { succeed: true }
  }
}
