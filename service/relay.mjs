import { randomBytes } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { say } from './answers.mjs'
import { takeFile } from './takeFile.mjs'

/** Files on their way from one talk to its other members. Whoever knows the long name of one may fetch it. */
export function relayDesk(/** @type {string} */ folder, limit = 2 ** 30) {
  /**
   * @param {import('node:http').IncomingMessage} request
   * @param {import('node:http').ServerResponse} response
   */
  return async (request, response) => {
    if (request.method === 'POST') {
      const queueName = randomBytes(16).toString('hex')
      await mkdir(folder, { recursive: true, mode: 0o700 })
      await takeFile(request, join(folder, queueName), limit)
      return say(response, { queueName })
    }
    const [, name = ''] = /^\/online\/relay\/([0-9a-f]{32})$/.exec(request.url ?? '') ?? []
    const file = name && (await stat(join(folder, name)).catch(() => undefined))
    if (!file) return say(response, { succeed: false }, 404)
    response.writeHead(200, {
      'Content-Type': 'application/octet-stream',
      'Content-Length': file.size,
      'Content-Disposition': 'attachment',
      'Content-Security-Policy': 'sandbox',
    })
    return pipeline(createReadStream(join(folder, name)), response).catch(() => {})
  }
}
