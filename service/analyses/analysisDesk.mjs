import { randomBytes } from 'node:crypto'
import { readFile, rm, utimes } from 'node:fs/promises'
import { basename } from 'node:path'
import { setImmediate as othersFirst } from 'node:timers/promises'
import { agingFolder } from '../agingFolder.mjs'
import { jsonOf, Refusal, wordOf } from '../answers.mjs'
import { inTurn } from '../inTurn.mjs'
import { languageOf } from '../language.mjs'
import { askAnalyst } from './askAnalyst.mjs'
import { drawTile } from './drawTile.mjs'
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
/** Of one account; they run one after another, so that nobody else waits for them. */
const mostWaiting = 20
/** An analysis may take so long, in ms, and is known for so long when it has ended. */
const timeLimit = 5 * 60_000
const memory = 60 * 60_000
/** Maps that somebody looks at stay in memory. */
const mostMaps = 8
/**
 * Results go when nobody has looked at them for a year. Devices keep pictures, and have to ask often enough for that to show.
 */
const [daysOfResults, daysOfPictures] = [365, 30]

const failure = (/** @type {keyof import('./words.mjs').Words} */ name) =>
  Object.assign(new Error(name), { name })

/**
 * Analyses the data that a team shares, as the application asks a GIS server for it.
 * @param {string} folder where results lie
 * @param {ReturnType<typeof import('../keepRoom.mjs').keepRoom>} room
 * @param {() => import('./sharedPoints.mjs').Shared[]} archives
 * @param {(name: string, password: string, request: Call['request']) => Promise<Account | 'wrong' | 'wait'>} logIn
 * @param {(account: Account, request: Call['request']) => string} session the cookie that begins one
 */
export async function analysisDesk(folder, room, archives, logIn, session) {
  const results = await agingFolder(folder, daysOfResults)
  const findPoints = sharedPoints(archives)
  const inLine = inTurn(mostAtOnce)
  /** A device wants dozens of pictures at once. */
  const drawInTurn = inTurn(1)
  /** @type {Map<string, ReturnType<typeof inTurn>>} */
  const ownLines = new Map()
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

  /**
   * Whoever knows its name may see a result. The data that it was made of were everybody's; like other copies of them it stays
   * when they no longer are. @param {string} name
   */
  async function resultMap(name) {
    const path = results.pathOf(`${name}.json`)
    try {
      // Somebody looks at it. It may also have been deleted meanwhile.
      await utimes(path, new Date(), new Date())
      const read = maps.get(name) ?? readFile(path, 'utf8').then(JSON.parse)
      maps.delete(name)
      maps.set(name, read)
      if (maps.size > mostMaps) maps.delete([...maps.keys()][0] ?? '')
      return await read
    } catch {
      maps.delete(name)
      throw new Refusal(404, 'not found')
    }
  }

  /**
   * Answers the names of the maps that it has made.
   * @param {Account} me @param {string} kind @param {any} order
   * @param {Pick<Parameters<typeof askAnalyst>[2], 'signal' | 'onProgress'>} options
   * @returns {Promise<string[]>}
   */
  async function analyse(me, kind, order, options) {
    const set = (await findPoints()).sets.get(wordOf(order.datasetName))
    if (!set) throw failure('notShared')
    const path = results.pathOf(results.newName(me.id))
    const place = { path, room: await room.left(me.id) }
    if (place.room <= 0) throw failure('NoRoom')
    try {
      const made = await askAnalyst('analyse', [kind, set, order, place], { timeLimit, ...options })
      return made.map((/** @type {string} */ file) => basename(file, '.json'))
    } catch (error) {
      // Nobody hears of the maps that were ready before.
      for (const name of await results.named(basename(path))) await rm(results.pathOf(name), { force: true })
      throw error
    }
  }

  return {
    /** This server is logged in to apart from everything else. @param {unknown} _ @param {Call} call */
    async logIn(_, { request, response }) {
      const { userName, password } = /** @type {any} */ (await jsonOf(request)) ?? {}
      const who = await logIn(wordOf(userName), wordOf(password), request)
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
      const waiting = [...runs.values()].filter(({ owner, state }) => owner === me.id && state === 'RUNNING')
      if (waiting.length >= mostWaiting) throw new Refusal(429, 'wait')
      const texts = words[languageOf(request)]
      const id = randomBytes(8).toString('hex')
      /** @type {Run} */
      const run = { owner: me.id, stop: new AbortController(), state: 'RUNNING', progress: 0 }
      runs.set(id, run)
      const { signal } = run.stop
      const onProgress = (/** @type {number} */ progress) => Object.assign(run, { progress })
      const inOwnLine = ownLines.get(me.id) ?? inTurn(1)
      ownLines.set(me.id, inOwnLine)
      inOwnLine(() => inLine(() => analyse(me, kind, order, { signal, onProgress })))
        .then(
          (names) => ({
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
      const map = await resultMap(id)
      const picture = await drawInTurn(async () => {
        await othersFirst()
        return drawTile(map, level, column, row)
      })
      response
        .writeHead(200, {
          'Content-Type': 'image/png',
          'Cache-Control': `private, max-age=${daysOfPictures * 24 * 3600}, immutable`,
        })
        .end(picture)
    },

    close() {
      for (const { stop } of runs.values()) stop.abort()
    },
  }
}
