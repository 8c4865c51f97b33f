import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'

/**
 * The server that a host listens with. A day's photos take as long as a thin line needs for them, so only silence ends a
 * connection: after `longestSilence`, in ms, which is longer than anything here thinks about an answer.
 * @param {import('node:http').RequestListener} answer
 * @param {{ cert: Buffer, key: Buffer }} [certificate]
 */
export function createHost(answer, certificate, longestSilence = 120_000) {
  const server = certificate ? createSecureServer(certificate, answer) : createServer(answer)
  server.requestTimeout = 0
  server.setTimeout(longestSilence)
  return server
}
