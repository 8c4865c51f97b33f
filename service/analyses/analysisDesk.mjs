import { randomBytes } from 'node:crypto'
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { jsonOf, Refusal } from '../answers.mjs'
import { languageOf } from '../language.mjs'
import { askAnalyst } from './askAnalyst.mjs'
import { drawTile } from './drawTile.mjs'
import { inTurn } from './inTurn.mjs'
import { sharedPoints } from './sharedPoints.mjs'
import { words } from './words.mjs'

/**
 * @typedef {import('../accounts.mjs').Account} Account
 * @typedef {import('../service.mjs').Call} Call
 * @typedef {import('../sharedData/analyses/types').ResultMap} ResultMap
 * @typedef {{
 *   owner: string, stop: AbortController, state: 'RUNNING' | 'SUCCEEDED' | 'FAILED',
 *   progress: number, datasources?: string[], error?: string,
 * }} Run
 */

const mostAtOnce = 4
/** An analysis may take so long, in ms, and is known for so long when it has ended. */
const timeLimit = 5 * 60_000
const memory = 60 * 60_000
/** Maps that somebody looks at stay in memory. */
const mostMaps = 8

/**
 * Analyses the data that a team shares, as the application asks a GIS server for it.
 * @param {string} folder where results lie
 * @param {() => import('./sharedPoints.mjs').Shared[]} archives
 * @param {(name: string, password: string, request: Call['request']) => Promise<Account | 'wrong' | 'wait'>} logIn
 * @param {(account: Account, request: Call['request']) => string} session the cookie that begins one
 */
export async function analysisDesk(folder, archives, logIn, session) {
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const findPoints = sharedPoints(archives)
  const inLine = inTurn(mostAtOnce)
  /** @type {Map<string, Run>} */
  const runs = new Map()
  /** @type {Map<string, Promise<ResultMap>>} */
  const maps = new Map()

  /** @param {Account} me @param {string} id */
  function own(me, id) {
    const run = runs.get(id)
    if (run?.owner !== me.id) throw new Refusal(404, 'not found')
    return run
  }

  /** Whoever knows its name may see a result: the data that it was made of are everybody's. @param {string} name */
  function resultMap(name) {
    const read = maps.get(name) ?? readFile(join(folder, `${name}.json`), 'utf8').then(JSON.parse)
    maps.delete(name)
    maps.set(name, read)
    if (maps.size > mostMaps) maps.delete([...maps.keys()][0] ?? '')
    return read.catch(() => {
      maps.delete(name)
      throw new Refusal(404, 'not found')
    })
  }

  return {
    /** This server is logged in to apart from everything else. @param {unknown} _ @param {Call} call */
    async logIn(_, { request, response }) {
      const { userName, password } = /** @type {any} */ (await jsonOf(request)) ?? {}
      const who = await logIn(String(userName ?? ''), String(password ?? ''), request)
      if (typeof who === 'string') throw new Refusal(who === 'wait' ? 429 : 401, who)
      response.setHeader('Set-Cookie', session(who, request).replace('Path=/online', 'Path=/tolvik'))
      return { succeed: true }
    },

    async datasets() {
      const { names } = await findPoints()
      return { datasetCount: names.length, datasetNames: names }
    },

    /** Those that can be summed up. @param {Account} _ @param {Call} call */
    async fields(_, { part }) {
      const set = (await findPoints()).sets.get(decodeURIComponent(part))
      if (!set) throw new Refusal(404, 'not found')
      return { fieldNames: set.fields }
    },

    /** @param {Account} me @param {Call} call */
    async start(me, { request, part: kind }) {
      const order = /** @type {any} */ (await jsonOf(request)) ?? {}
      const texts = words[languageOf(request)]
      const id = randomBytes(8).toString('hex')
      /** @type {Run} */
      const run = { owner: me.id, stop: new AbortController(), state: 'RUNNING', progress: 0 }
      runs.set(id, run)
      const set = (await findPoints()).sets.get(String(order.datasetName))
      const { signal } = run.stop
      const onProgress = (/** @type {number} */ progress) => Object.assign(run, { progress })
      const made = set
        ? inLine(() => askAnalyst('analyse', [kind, set, order, folder], { timeLimit, signal, onProgress }))
        : Promise.reject(Object.assign(new Error('not shared'), { name: 'notShared' }))
      made
        .then(
          (/** @type {string[]} */ names) => ({
            state: 'SUCCEEDED',
            datasources: names.map((name) => `/tolvik/services/results/${name}`),
          }),
          ({ name, message }) => {
            if (!Object.hasOwn(texts, name) && !signal.aborted) console.warn(`An analysis failed: ${message}`)
            return { state: 'FAILED', error: texts[/** @type {keyof typeof texts} */ (name)] ?? texts.other }
          },
        )
        .then((end) => {
          Object.assign(run, end)
          setTimeout(() => runs.delete(id), memory).unref()
        })
      return { id }
    },

    /** @param {Account} me @param {Call} call */
    run(me, { id }) {
      const { state, progress, datasources, error } = own(me, id)
      return { state, progress, datasources, error }
    },

    /** @param {Account} me @param {Call} call */
    stop(me, { id }) {
      own(me, id).stop.abort()
      runs.delete(id)
      return { succeed: true }
    },

    /** @param {unknown} _ @param {Call} call */
    async result(_, { id }) {
      const { name, bounds } = await resultMap(id)
      return [{ name, path: 'map', bounds }]
    },

    /** @param {unknown} _ @param {Call} call */
    async picture(_, { id, part, response }) {
      const [level = 0, column = 0, row = 0] = part.split('/').map(Number)
      const picture = drawTile(await resultMap(id), level, column, row)
      response
        .writeHead(200, {
          'Content-Type': 'image/png',
          'Cache-Control': 'private, max-age=31536000, immutable',
        })
        .end(picture)
    },

    close() {
      for (const { stop } of runs.values()) stop.abort()
    },
  }
}
