/*
 * Plays an online data service with the files in the folder samples. `withSamples` wraps another
 * listener and keeps only paths that begin with `service`: the list comes from `published`, and
 * downloads and pictures are turned into file names for `giveOut`. The thumbnail addresses in the
 * list lead back to this same listener.
 */
import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { publishers } from '../src/constants/publishers.js'
import { home } from './home.mjs'
import { giveOut } from './server.mjs'

const publisher = publishers.samples
const service = '/online/web/datas'
const folder = join(home, 'samples')

/**
 * Answers the application's questions for sample data as an online service does; other requests go on to `next`.
 * @param {import('node:http').RequestListener} next
 * @returns {import('node:http').RequestListener}
 */
export function withSamples(next) {
  const giveFile = giveOut(folder)
  return (request, response) => {
    // Splits at the first question mark only; the group keeps everything after it as the query.
    const [path = '', query] = (request.url ?? '').split(/\?(.*)/s)
    if (!path.startsWith(service)) return next(request, response)
    const [, id, part] = path.slice(service.length).match(/^\/([^/]+)\/(download|thumbnail)$/) ?? []
    if (id) {
      // /online/web/datas/Oak/download becomes /Oak.zip, and its thumbnail /Oak.webp.
      request.url = `/${id}.${part === 'download' ? 'zip' : 'webp'}`
      return giveFile(request, response)
    }
    if (path !== `${service}.json`) return response.writeHead(404).end()
    // Keywords that aren't valid JSON make `published` reject, which answers 400.
    published(new URLSearchParams(query).get('keywords')).then(
      (content) => {
        response.writeHead(200, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' })
        response.end(JSON.stringify({ total: content.length, currentPage: 1, content }))
      },
      () => response.writeHead(400).end(),
    )
  }
}

/** The samples whose names hold one of the words. */
export async function published(/** @type {string | null} */ keywords) {
  /** @type {string[]} */
  const words = JSON.parse(keywords ?? '[""]')
  const all = await readdir(folder)
  // One matching word is enough, upper and lower case count, and an empty list of words finds
  // nothing.
  const names = all.filter((name) => name.endsWith('.zip') && words.some((word) => name.includes(word)))
  return Promise.all(
    names.map(async (fileName) => {
      const id = fileName.slice(0, -'.zip'.length)
      const thumbnail = all.includes(`${id}.webp`) ? `${service}/${encodeURIComponent(id)}/thumbnail` : null
      const { size, mtimeMs } = await stat(join(folder, fileName))
      return { id, fileName, size, mtimeMs, thumbnail, userName: publisher, nickname: publisher }
    }),
  )
}
