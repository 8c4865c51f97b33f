import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { giveOut } from '../host/server.mjs'
import { publishers } from '../src/constants/publishers.js'
import { giveFile, wordOf } from './answers.mjs'
import { publishedFile } from './publishedFile.mjs'

const lists = ['OrvaneGroup', 'zhidao']

/**
 * Articles that whoever runs the service has put into a folder: two lists of {`id`, `title`, `time`, `cover`}, and for each
 * `id` a page `id.html` under `/online/articles/s/`, with its pictures beside it. Without lists there are no articles.
 * `sites.json` may name sites of the team's own: its `forum`, and its `academy` for courses.
 * @param {string} folder
 */
export async function articleDesk(folder) {
  await mkdir(folder, { recursive: true })
  const givePage = giveOut(folder)
  const fileOf = (/** @type {string} */ id) => join(folder, `${id}.geojson`)

  return {
    /** The lists as the data items that the application looks for. */
    async lists() {
      const about = { type: 'FILE', userName: publishers.articles }
      const found = lists.map((id) => publishedFile(fileOf(id), { id, fileName: `${id}.geojson`, ...about }))
      return (await Promise.all(found)).filter((file) => file !== undefined)
    },

    async sites() {
      const file = join(folder, 'sites.json')
      try {
        const { forum, academy } = JSON.parse(await readFile(file, 'utf8'))
        return { forum: wordOf(forum), academy: wordOf(academy) }
      } catch (error) {
        const { code, message } = /** @type {NodeJS.ErrnoException} */ (error)
        if (code !== 'ENOENT') console.warn(`${file} can't be read: ${message}`)
        return {}
      }
    },

    /** @param {unknown} _ @param {import('./service.mjs').Call} call */
    list: (_, { response, part }) => giveFile(response, fileOf(part)),

    /** @param {unknown} _ @param {import('./service.mjs').Call} call */
    page(_, { request, response, part }) {
      request.url = part.includes('.') ? `/${part}` : `/${part}.html`
      givePage(request, response)
    },
  }
}
