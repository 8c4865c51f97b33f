import { appendFile, stat } from 'node:fs/promises'
import { jsonOf, Refusal, wordOf } from './answers.mjs'

/** Bytes. Reports need no account, and whoever sends too many of them must not fill the disk that all data lie on. */
const mostText = 20 * 2 ** 20

/** Lines of others stand further in, so nobody can write a report in another's name. */
const further = (/** @type {unknown} */ text) =>
  wordOf(text)
    .slice(0, 10_000)
    .replace(/\r\n?|[\n\u2028\u2029]/g, '\n    ')

/**
 * What people report, as a text for whoever runs the service.
 * @param {string} path
 */
export const feedbackDesk =
  (path) =>
  /** @param {import('./accounts.mjs').Account | undefined} me @param {import('./service.mjs').Call} call */
  async (me, { request }) => {
    const { problemItems, problemsDetail, contactWay } = /** @type {any} */ (await jsonOf(request)) ?? {}
    if (!Array.isArray(problemItems) || !wordOf(problemsDetail))
      throw new Refusal(400, 'There is nothing in it')
    const kept = await stat(path).catch(() => undefined)
    if (kept && kept.size > mostText) throw new Refusal(507, 'Nobody has read the last reports')
    const at = new Date().toISOString().slice(0, 16).replace('T', ' ')
    const kinds = problemItems.slice(0, 10).map((item) => `  ${further(item?.problemTitle)}`)
    const lines = [`${at} ${me?.nickname ?? 'without an account'}`, ...kinds]
    lines.push(`    ${further(problemsDetail)}`, `  Contact: ${further(contactWay)}`, '', '')
    await appendFile(path, lines.join('\n'), { mode: 0o600 })
    return { succeed: true }
  }
