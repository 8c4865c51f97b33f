import { createHash } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { rm } from 'node:fs/promises'
import { Transform } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { partsOf, Refusal } from './answers.mjs'

/**
 * Writes the file of a form that holds nothing else. Its length follows from the form's, so it never waits in memory.
 * Answers its MD5; whatever breaks off leaves nothing behind.
 * @param {import('node:http').IncomingMessage} request
 * @param {string} path
 * @param {number} limit bytes
 */
export async function takeFile(request, path, limit) {
  const edge = /boundary="?([^";]+)/.exec(request.headers['content-type'] ?? '')?.[1]
  const total = Number(request.headers['content-length'])
  if (!edge || !total) throw new Refusal(400, 'This is no form with one file')
  if (total > limit) throw new Refusal(413, 'The file is too large')
  const ending = Buffer.from(`\r\n--${edge}--\r\n`)
  let head = Buffer.alloc(0)
  /** Bytes of the file that are still to come; unknown before the form's head is read. */
  let left = -1
  let tail = Buffer.alloc(0)
  const digest = createHash('md5')
  const inner = new Transform({
    transform(/** @type {Buffer} */ part, _, next) {
      if (left < 0) {
        head = Buffer.concat([head, part])
        const start = head.indexOf('\r\n\r\n') + 4
        if (start < 4) return next(head.length > 10_000 ? new Refusal(400, 'This form holds no file') : null)
        left = Math.max(0, total - start - ending.length)
        part = head.subarray(start)
      }
      const content = part.subarray(0, left)
      tail = Buffer.concat([tail, part.subarray(left)])
      left -= content.length
      digest.update(content)
      next(null, content)
    },
    flush: (next) => next(tail.equals(ending) ? null : new Refusal(400, 'The file broke off')),
  })
  try {
    await pipeline(partsOf(request), inner, createWriteStream(path, { mode: 0o600, flush: true }))
  } catch (error) {
    await rm(path, { force: true })
    const { code } = /** @type {NodeJS.ErrnoException} */ (error)
    if (code !== 'ENOSPC') throw error
    console.warn(`The disk is full: ${path} can't come in.`)
    throw new Refusal(507, 'The disk of this server is full')
  }
  return digest.digest('hex')
}
