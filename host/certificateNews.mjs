import { X509Certificate } from 'node:crypto'
import { certificateNotice } from '../src/platform/limits.js'

/** When a certificate ends, in ms. */
export const endOf = (/** @type {Buffer} */ file) => Date.parse(new X509Certificate(file).validTo)

/** What whoever runs the server must hear of the end of its certificate; nothing while that is far away. */
export function certificateNews(/** @type {number} */ end, now = Date.now()) {
  if (end - now > certificateNotice) return undefined
  const day = new Date(end).toISOString().slice(0, 10)
  return end > now
    ? `The certificate ends on ${day}. Without a new one, no device reaches this server after that. README.md says how to get one.`
    : `The certificate ended on ${day}: no device reaches this server until there is a new one. README.md says how to get one.`
}

/**
 * Tells pages when the certificate ends, while they can still ask.
 * @param {() => number | undefined} endOfOwn nothing where https ends at another server
 * @param {import('node:http').RequestListener} next
 * @returns {import('node:http').RequestListener}
 */
export const tellCertificateEnd = (endOfOwn, next) => (request, response) => {
  const end = request.url === '/certificate' && endOfOwn()
  return end ? response.end(String(end)) : next(request, response)
}
