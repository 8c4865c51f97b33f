import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { sharedDataFolder } from '../../host/home.mjs'

/** Whoever looks for the next place finds the worker ready, in ms. Its end gives back its memory. */
const patience = 60_000

/**
 * Asks the worker that looks through shared data; it starts with the first question.
 * @typedef {import('./unpackData').SharedArchive} SharedArchive
 * @typedef {import('./SharedData').SharedData} SharedData
 */
export function createSharedDataSearch() {
  /** @type {Worker | undefined} */
  let worker
  /** @type {NodeJS.Timeout | undefined} */
  let end
  /** @type {Map<number, { resolve: (answer: any) => void, reject: (error: Error) => void }>} */
  const waiting = new Map()
  let lastId = 0

  function start() {
    const started = new Worker(join(sharedDataFolder, 'worker.mjs'))
    started.on('message', ({ id, answer, failure }) => {
      const asker = waiting.get(id)
      waiting.delete(id)
      if (failure) asker?.reject(new Error(failure))
      else asker?.resolve(answer)
    })
    started.on('error', (error) => console.warn(`The search in shared data broke off: ${error.message}`))
    started.on('exit', () => {
      for (const { reject } of waiting.values()) reject(new Error('The search in shared data broke off'))
      waiting.clear()
      if (worker === started) worker = undefined
    })
    return started
  }
  /** @param {string} question @param {unknown[]} words @returns {Promise<any>} */
  function ask(question, ...words) {
    worker ??= start()
    const id = ++lastId
    clearTimeout(end)
    const answer = new Promise((resolve, reject) => waiting.set(id, { resolve, reject }))
    worker.postMessage({ id, question, words })
    return answer.finally(() => {
      clearTimeout(end)
      if (waiting.size === 0) end = setTimeout(close, patience).unref()
    })
  }

  async function close() {
    clearTimeout(end)
    const ended = worker
    worker = undefined
    await ended?.terminate()
  }

  return {
    /** @type {SharedData['findPlaces']} */
    findPlaces: (archives, query) => ask('places', archives, query),
    /** @type {SharedData['findWay']} */
    findWay: (archives, from, to) => ask('way', archives, from, to),
    close,
  }
}
