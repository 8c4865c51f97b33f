import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'

/** Calls of one line that are answered at the same time. Browsers wait for each answer before they ask there again. */
const mostCalls = 10

/** Each costs memory and an open file, however short it was. So whoever sends more of them is hung up on. */
function fewAtATime(/** @type {import('node:http').RequestListener} */ answer) {
  /** @type {WeakMap<import('node:net').Socket, Set<import('node:http').ServerResponse>>} */
  const lines = new WeakMap()
  /** @type {import('node:http').RequestListener} */
  return (request, response) => {
    const { socket } = request
    const calls = lines.get(socket) ?? new Set()
    lines.set(socket, calls.add(response))
    if (calls.size > mostCalls) return socket.destroy()
    response.on('close', () => calls.delete(response))
    answer(request, response)
  }
}

/**
 * The server that a host listens with. A day's photos take as long as a thin line needs for them, so only silence ends a
 * connection: after `longestSilence`, in ms, which is longer than anything here thinks about an answer.
 * @param {import('node:http').RequestListener} answer
 * @param {{ cert: Buffer, key: Buffer }} [certificate]
 */
export function createHost(answer, certificate, longestSilence = 120_000) {
  const listener = fewAtATime(answer)
  const server = certificate ? createSecureServer(certificate, listener) : createServer(listener)
  server.requestTimeout = 0
  server.setTimeout(longestSilence)
  return server
}
