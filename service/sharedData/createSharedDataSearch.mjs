import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { sharedDataFolder } from '../../host/home.mjs'

/** Whoever looks for the next place finds the worker ready, in ms. Its end gives back its memory. */
const idleTime = 60_000

/**
 * Asks the worker that looks through shared data; it starts with the first question. A file on which it breaks off, or
 * gets no further for `mostTime` in ms, is left out for good: a view in it may never end.
 * @typedef {import('./unpackData').SharedArchive} SharedArchive
 * @typedef {import('./SharedData').SharedData} SharedData
 */
export function createSharedDataSearch(mostTime = 60_000) {
  /** @type {Worker | undefined} */
  let worker
  /** @type {NodeJS.Timeout | undefined} */
  let end
  /**
   * Questions without an answer, by their id.
   * @type {Map<number, { question: string, words: [SharedArchive[], ...unknown[]], resolve: (answer: any) => void, reject: (error: Error) => void }>}
   */
  const waiting = new Map()
  let lastId = 0
  /** The folder of the file that the worker looks through now. @type {string | undefined} */
  let at
  /** @type {NodeJS.Timeout | undefined} */
  let late

  function watch(/** @type {string | undefined} */ folder) {
    at = folder
    clearTimeout(late)
    if (folder) late = setTimeout(() => worker?.terminate(), mostTime)
  }

  function start() {
    const started = new Worker(join(sharedDataFolder, 'worker.mjs'))
    started.on('message', ({ id, answer, failure, folder }) => {
      if (worker !== started) return
      watch(folder)
      const asker = waiting.get(id)
      waiting.delete(id)
      if (failure) asker?.reject(new Error(failure))
      else asker?.resolve(answer)
    })
    started.on('error', (error) => console.warn(`The search in shared data broke off: ${error.message}`))
    started.on('exit', () => {
      if (worker !== started) return
      worker = undefined
      if (!at) return giveUp()
      leaveOut(at)
      watch(undefined)
      for (const id of waiting.keys()) send(id)
    })
    return started
  }
  const send = (/** @type {number} */ id) => {
    worker ??= start()
    const { question, words } = waiting.get(id) ?? {}
    worker.postMessage({ id, question, words })
  }
  /** Nothing is found in an empty folder, nor is anything unpacked again where there is one. */
  function leaveOut(/** @type {string} */ folder) {
    const asked = [...waiting.values()].flatMap(({ words: [archives] }) => archives)
    const name = asked.find((archive) => archive.folder === folder)?.name
    console.warn(`“${name}” stops the search in shared data. It is left out from now on: ${folder}`)
    for (const path of [folder, `${folder}.new`]) rmSync(path, { recursive: true, force: true })
    mkdirSync(folder, { recursive: true, mode: 0o700 })
  }
  function giveUp() {
    for (const { reject } of waiting.values()) reject(new Error('The search in shared data broke off'))
    waiting.clear()
  }

  /** @param {string} question @param {[SharedArchive[], ...unknown[]]} words @returns {Promise<any>} */
  function ask(question, ...words) {
    clearTimeout(end)
    const id = ++lastId
    const answer = new Promise((resolve, reject) => waiting.set(id, { question, words, resolve, reject }))
    send(id)
    return answer.finally(() => {
      clearTimeout(end)
      if (waiting.size === 0) end = setTimeout(close, idleTime).unref()
    })
  }

  async function close() {
    clearTimeout(end)
    const ended = worker
    worker = undefined
    watch(undefined)
    giveUp()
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
