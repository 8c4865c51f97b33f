/** @typedef {import('node:http').IncomingMessage} Request */
/** @typedef {import('node:http').ServerResponse} Response */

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

/** A short text that was sent along. */
async function textOf(/** @type {Request} */ request, limit = 1_000_000) {
  const parts = []
  let length = 0
  for await (const part of request) {
    parts.push(part)
    length += part.length
    if (length > limit) throw new Error('Too long')
  }
  return Buffer.concat(parts).toString()
}

export const jsonOf = async (/** @type {Request} */ request) => JSON.parse(await textOf(request))

/** @returns {Promise<Record<string, string>>} */
export const formOf = async (/** @type {Request} */ request) =>
  Object.fromEntries(new URLSearchParams(await textOf(request)))
