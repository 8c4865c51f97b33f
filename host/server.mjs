import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { extname, join, sep } from 'node:path'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { inTurn } from '../service/inTurn.mjs'
import { partSize } from '../src/serviceWorkerParts.js'

/** @type {Record<string, string>} */
const types = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.geojson': 'application/geo+json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.xml': 'application/xml; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.zip': 'application/zip',
}
const packedAlready = new Set(['.png', '.jpg', '.webp', '.woff2', '.zip'])

// Scripts come from here alone. Maps, portals and services are the user's own choice of server, so calls,
// pictures and framed pages may go anywhere; an office's own server is often plain http.
const contentPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "worker-src 'self' blob:",
  "style-src 'self' 'unsafe-inline'",
  "font-src 'self' data:",
  "img-src 'self' blob: data: https: http:",
  "media-src 'self' blob: data: https: http:",
  "connect-src 'self' blob: data: https: http: wss: ws:",
  "frame-src 'self' blob: https: http:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'self'",
  "frame-ancestors 'self'",
].join('; ')

/** @type {Record<string, (content: Buffer) => Promise<Buffer>>} */
const packers = {
  br: (content) => promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: promisify(gzip),
}
/** Each takes a large file into memory, and one of the four threads that also read files. */
const packInTurn = inTurn(2)

/**
 * Answers requests with the files of a built application.
 * @param {string} folder
 * @returns {import('node:http').RequestListener}
 */
export function giveOut(folder) {
  /** @type {Map<string, Promise<Buffer>>} */
  const packed = new Map()
  /** @type {Map<string, Promise<string>>} */
  const policies = new Map()

  /** @type {(...exchange: Parameters<import('node:http').RequestListener>) => Promise<unknown>} */
  const answer = async (request, response) => {
    const refuse = (/** @type {number} */ code, /** @type {Record<string, string>} */ headers = {}) =>
      response.writeHead(code, headers).end()
    if (request.method !== 'GET' && request.method !== 'HEAD') return refuse(405, { Allow: 'GET, HEAD' })

    const path = locate(folder, request.url ?? '/')
    if (!path) return refuse(404)
    const file = await stat(path).catch(() => undefined)
    if (!file?.isFile()) return refuse(404)

    const range = request.headers.range
    const kind = extname(path)
    const packing = !range && file.size > 1000 && !packedAlready.has(kind) && acceptedPacking(request)
    const asked = partIn(request.url ?? '', file.size)
    const content = [file.size, file.mtimeMs, ...(asked ? [asked.start, asked.end] : [])]
    const version = `"${content.map((each) => each.toString(36)).join('-')}${packing ? `-${packing}` : ''}"`
    const headers = {
      'Content-Type': types[kind] ?? 'application/octet-stream',
      'Content-Security-Policy':
        kind === '.html' ? await once(policies, path + file.mtimeMs, () => policyOf(path)) : contentPolicy,
      'X-Content-Type-Options': 'nosniff',
      // Names under assets/ carry a digest of their content, so they never change.
      'Cache-Control': path.startsWith(join(folder, 'assets') + sep)
        ? 'public, max-age=31536000, immutable'
        : 'no-cache',
      'Accept-Ranges': 'bytes',
      Vary: 'Accept-Encoding',
      ETag: version,
    }
    if (request.headers['if-none-match'] === version) return refuse(304, headers)

    if (packing) {
      // Macs and Windows know one file by many spellings.
      const key = path.toLowerCase() + version
      const pack = () => buffer(createReadStream(path, asked)).then(packers[packing])
      const packInTime = async () => (request.socket.destroyed ? undefined : once(packed, key, pack))
      const body = await (packed.get(key) ?? packInTurn(packInTime))
      // Whoever has waited for it has gone.
      if (!body) return undefined
      response.writeHead(200, { ...headers, 'Content-Encoding': packing, 'Content-Length': body.length })
      return request.method === 'HEAD' ? response.end() : pipeline(Readable.from(slices(body)), response)
    }

    const unchanged = [undefined, version].includes(
      /** @type {string | undefined} */ (request.headers['if-range']),
    )
    const part = range && unchanged ? readRange(range, file.size) : undefined
    if (part === null) return refuse(416, { 'Content-Range': `bytes */${file.size}` })
    const { start, end } = part ?? asked ?? { start: 0, end: file.size - 1 }
    response.writeHead(part ? 206 : 200, {
      ...headers,
      'Content-Length': end - start + 1,
      ...(part && { 'Content-Range': `bytes ${start}-${end}/${file.size}` }),
    })
    if (request.method === 'HEAD' || file.size === 0) return response.end()
    // Whoever goes away in the middle of a download must not leave the file open.
    return pipeline(createReadStream(path, { start, end }), response)
  }

  // A file can vanish while it is read, when a new build takes its place. That must not end the host.
  return (request, response) => answer(request, response).catch(() => response.destroy())
}

/**
 * What `make` answers, and from then on the same for this key, unless it fails.
 * @template Made
 * @param {Map<string, Promise<Made>>} made
 * @param {string} key
 * @param {() => Promise<Made>} make
 */
function once(made, key, make) {
  const answer = made.get(key) ?? make()
  made.set(key, answer)
  answer.catch(() => made.delete(key))
  return answer
}

/** The map in a page tells where its scripts are. Browsers heed it only when the policy knows its digest. */
async function policyOf(/** @type {string} */ page) {
  const [, map] = /<script type="importmap">(.*?)<\/script>/s.exec(await readFile(page, 'utf8')) ?? []
  if (!map) return contentPolicy
  const digest = createHash('sha256').update(map).digest('base64')
  return contentPolicy.replace("script-src 'self'", `script-src 'self' 'sha256-${digest}'`)
}

/** The file an address stands for, or nothing when it is malformed, hidden or outside the folder. */
function locate(/** @type {string} */ folder, /** @type {string} */ address) {
  try {
    const path = decodeURIComponent(address.split('?')[0] ?? '')
    if (path.includes('\0') || path.includes('/.')) return undefined
    const file = join(folder, path.endsWith('/') ? `${path}index.html` : path)
    return file.startsWith(folder + sep) ? file : undefined
  } catch {
    return undefined
  }
}

function acceptedPacking(/** @type {import('node:http').IncomingMessage} */ request) {
  const accepted = String(request.headers['accept-encoding'] ?? '').split(/[\s,;]+/)
  return Object.keys(packers).find((packing) => accepted.includes(packing))
}

/** Whoever reads slowly holds no copy of the whole, as an encrypted line would. */
function* slices(/** @type {Buffer} */ content) {
  const length = 65_536
  for (let start = 0; start < content.length; start += length) yield content.subarray(start, start + length)
}

/**
 * Browsers ask for ranges only unpacked. So that a large file can go on where it broke off, packed parts of it have addresses:
 * "/large.wasm?from=0&to=3000000". There are only those that our own installation asks for, so each is packed once and kept.
 */
function partIn(/** @type {string} */ address, /** @type {number} */ size) {
  const [, from, to] = /\?from=(\d+)&to=(\d+)$/.exec(address) ?? []
  const start = Number(from)
  const end = Math.min(start + partSize, size)
  return start % partSize === 0 && start < end && Number(to) === end ? { start, end: end - 1 } : undefined
}

/**
 * One range of bytes; undefined when the header asks for something else, null when it lies outside the file.
 * @returns {{ start: number, end: number } | undefined | null}
 */
function readRange(/** @type {string} */ header, /** @type {number} */ size) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header) ?? []
  if (!from && !to) return undefined
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start <= end ? { start, end } : null
}
