import { randomBytes } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { say } from './answers.mjs'
import { takeFile } from './takeFile.mjs'

const day = 24 * 3_600_000

/**
 * Bytes on their way from somebody: names begin with the sender's id.
 * @param {string} folder
 * @param {string} sender
 */
export async function relayedOf(folder, sender) {
  const names = await readdir(folder).catch(() => [])
  const own = names.filter((name) => name.startsWith(sender)).map((name) => stat(join(folder, name)))
  const sizes = await Promise.all(own.map((file) => file.then(({ size }) => size).catch(() => 0)))
  return sizes.reduce((sum, size) => sum + size, 0)
}

const isOld = (/** @type {import('node:fs').Stats} */ { mtimeMs }) => Date.now() - mtimeMs > 30 * day

/**
 * Files on their way from one talk to its other members, who have 30 days to fetch them. Whoever knows the long name of one
 * may do so.
 * @param {string} folder
 * @param {ReturnType<typeof import('./keepRoom.mjs').keepRoom>} takeIn
 */
export function relayDesk(folder, takeIn, limit = 2 ** 30) {
  let cleared = 0
  async function clear() {
    if (Date.now() - cleared < day) return
    cleared = Date.now()
    for (const path of (await readdir(folder)).map((name) => join(folder, name))) {
      // An upload may just have ended, and its file have got its name.
      const file = await stat(path).catch(() => undefined)
      if (file && isOld(file)) await rm(path, { force: true })
    }
  }

  /** @param {import('./accounts.mjs').Account} me @param {import('./service.mjs').Call} call */
  return async (me, { request, response }) => {
    if (request.method === 'POST') {
      const queueName = me.id + randomBytes(16).toString('hex').slice(me.id.length)
      await mkdir(folder, { recursive: true, mode: 0o700 })
      await clear()
      await takeIn(me.id, request, () => takeFile(request, join(folder, queueName), limit))
      return say(response, { queueName })
    }
    const [, name = ''] = /^\/online\/relay\/([0-9a-f]{32})$/.exec(request.url ?? '') ?? []
    const file = name && (await stat(join(folder, name)).catch(() => undefined))
    if (!file || isOld(file)) return say(response, { succeed: false }, 404)
    response.writeHead(200, {
      'Content-Type': 'application/octet-stream',
      'Content-Length': file.size,
      'Content-Disposition': 'attachment',
      'Content-Security-Policy': 'sandbox',
    })
    return pipeline(createReadStream(join(folder, name)), response).catch(() => {})
  }
}
