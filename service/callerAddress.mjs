import { isIP } from 'node:net'

/** IPv4 as it is usually written, also where it comes in by way of IPv6. */
const plain = (address = '') =>
  address
    .trim()
    .replace(/%.*/, '')
    .replace(/^::ffff:(?=[\d.]+$)/i, '')

/** Whoever has one address of IPv6 has billions: all that begin the same are one place. */
function placeOf(/** @type {string} */ address) {
  if (isIP(address) !== 6) return address
  const [start = '', end] = new URL(`http://[${address}]`).hostname.slice(1, -1).split('::')
  const [first, last] = [start, end ?? ''].map((part) => part.split(':').filter(Boolean))
  const gap = Array(8 - first.length - last.length).fill('0')
  return [...first, ...gap, ...last].slice(0, 4).join(':')
}

/**
 * Where somebody calls from. Where https ends at another server, that one tells; nobody else is believed.
 * @param {string} list the addresses of those servers
 * @returns {(request: import('node:http').IncomingMessage) => string}
 */
export function callerAddress(list = '') {
  const trusted = list.split(/[\s,]+/).filter(Boolean)
  const wrong = trusted.find((address) => !isIP(address))
  if (wrong) throw new Error(`PROXIES names “${wrong}”, which is no address such as 127.0.0.1`)
  return ({ headers, socket }) => {
    const told = String(headers['x-forwarded-for'] ?? '').split(',')
    // Each server adds whom it has heard at the end; what stands before can be made up.
    let address = plain(socket.remoteAddress)
    while (trusted.includes(address) && isIP(plain(told.at(-1)))) address = plain(told.pop())
    return placeOf(address)
  }
}
