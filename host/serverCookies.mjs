/** Marks cookies that we keep for another server. A browser would also send us those of every program on this machine. */
const mark = 'for.'

/**
 * Cookies of the servers that calls are passed on to. The browser keeps them for us, each server's under a path of its own,
 * so no server ever sees another's.
 */
export const serverCookies = {
  /** Those for the server, as it gave them. */
  sent: (/** @type {string | undefined} */ header) =>
    (header ?? '')
      .split('; ')
      .filter((cookie) => cookie.startsWith(mark))
      .map((cookie) => cookie.slice(mark.length)),

  /** @param {string} cookie as the server sets it @param {string} root our path for that server */
  kept(cookie, root, isSecure = false) {
    const path = /;\s*path=(\/[^;]*)/i.exec(cookie)?.[1] ?? '/'
    const rest = cookie.replace(/;\s*(path|domain|secure|httponly|samesite|partitioned)\b[^;]*/gi, '')
    return `${mark}${rest}; Path=${root}${path}; HttpOnly; SameSite=Strict${isSecure ? '; Secure' : ''}`
  },

  /**
   * A cookie only goes under the very path that it was kept for, which browsers don't tell: so under each on the way. Nothing
   * where that would be longer than all that browsers read before an answer.
   */
  forgotten(/** @type {string[]} */ cookies, /** @type {string} */ root, /** @type {string} */ pathname) {
    const steps = pathname.split('/')
    if (cookies.length * steps.length * (root + pathname).length > 250_000) return undefined
    const paths = steps.flatMap((_, i, parts) => {
      const path = parts.slice(0, i + 1).join('/')
      return [path, `${path}/`]
    })
    const names = cookies.map((cookie) => cookie.split('=')[0])
    return names.flatMap((name) => paths.map((path) => `${mark}${name}=; Max-Age=0; Path=${root}${path}`))
  },
}
