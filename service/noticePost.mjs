import { perDay } from './perDay.mjs'

/**
 * Words for one device, about letters that its user hadn't taken in at the time `since`. They go out from the time
 * `due` on.
 * @typedef {{
 *   user: string, address: string, talk: string, content: string, site: string, since: number, due: number,
 * }} Notice
 */

/** Milliseconds until what didn't get through is tried again. */
const pause = 60_000
/** Milliseconds after which nobody needs a notice any more. */
const longest = 24 * 3_600_000
/** Without the internet each call holds up one of the four threads that also read and write files. */
const mostCalls = 2

/**
 * Passes notices on to push services, as soon as these can be reached. Of each conversation, a device gets the last.
 * @param {(notice: Notice) => Promise<number>} call answers the status; rejected when the push service can't be reached
 * @param {(user: string) => number} readUntil
 */
export function noticePost(call, readUntil) {
  /** @type {Map<string, Notice>} */
  const waiting = new Map()
  /** Push services that couldn't be reached, with the time when they are called again. @type {Map<string, number>} */
  const silent = new Map()
  /** A service in the field has no internet for weeks: each fault is told once a day. */
  const said = perDay(1)
  let calls = 0

  function passOn() {
    for (const [key, notice] of waiting) {
      if (calls >= mostCalls) return
      const { host } = new URL(notice.address)
      if (Math.max(notice.due, silent.get(host) ?? 0) > Date.now()) continue
      waiting.delete(key)
      if (readUntil(notice.user) >= notice.since || Date.now() - notice.since > longest) continue
      calls++
      send(key, notice, host).finally(() => {
        calls--
        passOn()
      })
    }
  }

  /** @param {string} key @param {Notice} notice @param {string} host */
  async function send(key, notice, host) {
    const again = () => waiting.has(key) || waiting.set(key, { ...notice, due: Date.now() + pause })
    const warn = (/** @type {string} */ why) =>
      said.take(host + why) && console.warn(`${host} passes no notice on: ${why}`)
    try {
      const status = await call(notice)
      silent.delete(host)
      if (status === 429 || status >= 500) again()
      if (status >= 300) warn(`it answers ${status}`)
    } catch (error) {
      const { message, cause } = /** @type {Error} */ (error)
      silent.set(host, Date.now() + pause)
      again()
      warn(cause instanceof Error ? cause.message : message)
    }
  }

  const timer = setInterval(passOn, 1000).unref()
  return {
    /** @param {Notice} notice */
    take(notice) {
      const key = `${notice.address} ${notice.talk}`
      // A page that sleeps isn't given more time with each letter.
      const due = Math.min(notice.due, waiting.get(key)?.due ?? Infinity)
      waiting.set(key, { ...notice, due })
      passOn()
    },
    close() {
      clearInterval(timer)
      waiting.clear()
    },
  }
}
