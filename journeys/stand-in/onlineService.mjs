import { createReadStream } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'

/** The account in whose name the files are published. */
const publisher = 'quorvi.samples'
const service = '/online/web/datas'

/**
 * Stands in for the online service: it has published the files of a folder. Other requests go on to `next`. With a
 * `pace`, a file takes that many milliseconds to arrive, so that its progress can be seen; its end waits for `release`.
 * @param {string} folder
 * @param {import('node:http').RequestListener} next
 * @param {{ pace?: number, release?: Promise<unknown> }} [options]
 * @returns {import('node:http').RequestListener}
 */
export function withOnlineService(folder, next, { pace = 0, release } = {}) {
  /** @type {(...exchange: Parameters<import('node:http').RequestListener>) => Promise<unknown>} */
  const answer = async (request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    const names = (await readdir(folder)).sort()

    if (pathname === `${service}.json`) {
      const [keyword = ''] = JSON.parse(searchParams.get('keywords') ?? '[]')
      const found = names.filter((name) => name.includes(keyword))
      const content = await Promise.all(
        found.map(async (fileName) => ({
          id: names.indexOf(fileName) + 1,
          fileName,
          size: (await stat(join(folder, fileName))).size,
          userName: publisher,
          nickname: 'Quorvi',
        })),
      )
      response.writeHead(200, { 'Content-Type': 'application/json' })
      return response.end(JSON.stringify({ total: content.length, currentPage: 1, content }))
    }

    const [, id] = pathname.match(`^${service}/(\\d+)/download$`) ?? []
    const name = names[Number(id) - 1]
    if (!name) return response.writeHead(404).end()
    const { size } = await stat(join(folder, name))
    response.writeHead(200, { 'Content-Type': 'application/zip', 'Content-Length': size })
    const parts = 10
    let sent = 0
    for await (const part of createReadStream(join(folder, name), {
      highWaterMark: Math.ceil(size / parts),
    })) {
      sent += part.length
      if (sent === size) await release
      response.write(part)
      await new Promise((next) => setTimeout(next, pace / parts))
    }
    return response.end()
  }

  return (request, response) => {
    if (!request.url?.startsWith('/online/')) return next(request, response)
    return answer(request, response).catch(() => response.destroy())
  }
}
