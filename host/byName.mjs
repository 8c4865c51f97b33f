import { isIP } from 'node:net'
import { hostname } from 'node:os'

/**
 * A foreign site can point its own name at this computer, and browsers then take its pages for ours. So what reaches data
 * is only answered under names that are known to be ours. Over https the certificate has proved the name.
 * @param {string[]} names besides those that this computer always has
 * @param {import('node:http').RequestListener} next
 * @returns {import('node:http').RequestListener}
 */
export function byName(names, next) {
  const own = ['localhost', hostname(), `${hostname()}.local`, ...names].map((name) => name.toLowerCase())
  return (request, response) => {
    const host = `http://${request.headers.host}`
    const name = URL.canParse(host) ? new URL(host).hostname : ''
    // "//x/online/…" and a whole address lead there, too.
    const url = request.url ?? ''
    const path = URL.canParse(url, 'http://localhost') ? new URL(url, 'http://localhost').pathname : url
    const isOurs = own.includes(name) || isIP(name.replace(/[[\]]/g, '')) > 0
    if (isOurs || 'encrypted' in request.socket || !/^\/(pass|online|tolvik)(\/|$)/.test(path))
      return next(request, response)
    response.writeHead(421, { 'Content-Type': 'text/plain; charset=utf-8' })
    response.end(`This server doesn't know the name ${name}. Whoever runs it adds it: NAMES=${name}`)
  }
}
