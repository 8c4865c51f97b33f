import { open } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'

/** @typedef {import('node:http').IncomingMessage} Request */
/** @typedef {import('node:http').ServerResponse} Response */

/** Thrown where a request is refused; whoever asked gets the status and the reason. */
export class Refusal extends Error {
  /** @param {number} status @param {string} reason */
  constructor(status, reason) {
    super(reason)
    this.status = status
  }
}

/** @param {Response} response @param {unknown} content */
export function say(response, content, code = 200, headers = {}) {
  response.writeHead(code, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
    ...headers,
  })
  response.end(JSON.stringify(content))
}

/**
 * Gives out a file that somebody has brought. It never runs as a page of ours.
 * @param {Response} response
 * @param {string} path
 */
export async function giveFile(response, path, headers = {}) {
  const file = await open(path).catch(() => undefined)
  if (!file) throw new Refusal(404, 'not found')
  const { size } = await file.stat()
  response.writeHead(200, {
    'Content-Type': 'application/octet-stream',
    'Content-Length': size,
    'Content-Security-Policy': 'sandbox',
    'X-Content-Type-Options': 'nosniff',
    // A server before this one would give it to others, too.
    'Cache-Control': 'private, no-cache',
    ...headers,
  })
  // Whoever goes away in the middle hears nothing more.
  await pipeline(file.createReadStream(), response).catch(() => {})
}

/** What is sent along. Whoever refuses it in the middle leaves the line whole, or the next call on that would break off. */
export const partsOf = (/** @type {Request} */ request) => request.iterator({ destroyOnReturn: false })

/** A short text that was sent along. */
async function textOf(/** @type {Request} */ request, limit = 1_000_000) {
  const parts = []
  let length = 0
  for await (const part of partsOf(request)) {
    parts.push(part)
    length += part.length
    if (length > limit) throw new Refusal(413, 'too long')
  }
  return Buffer.concat(parts).toString()
}

/** @returns {Promise<unknown>} */
export async function jsonOf(/** @type {Request} */ request) {
  const text = await textOf(request)
  try {
    return JSON.parse(text)
  } catch {
    throw new Refusal(400, 'no JSON')
  }
}

/** A text that should stand in JSON. Anybody can have written something else there. */
export const wordOf = (/** @type {unknown} */ said) =>
  typeof said === 'string' || typeof said === 'number' ? String(said) : ''

/** @returns {Promise<Record<string, string>>} */
export const formOf = async (/** @type {Request} */ request) =>
  Object.fromEntries(new URLSearchParams(await textOf(request)))
