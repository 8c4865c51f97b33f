import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { sharedDataFolder } from '../../host/home.mjs'

/** Megabytes that one question may take. */
const memory = 2000

/**
 * Asks a thread that begins and ends with the question, so that a slow or broken file stops nobody else. Rejects with the
 * analyst's own failure, whose name tells what it is; `tooLong` after the time limit, `stopped` by the signal.
 * @param {'pointSets' | 'analyse'} question
 * @param {unknown[]} words
 * @param {{ timeLimit: number, signal?: AbortSignal, onProgress?: (progress: number) => void }} options
 * @returns {Promise<any>}
 */
export async function askAnalyst(question, words, { timeLimit, signal, onProgress }) {
  signal?.throwIfAborted()
  const worker = new Worker(join(sharedDataFolder, 'analyst.mjs'), {
    workerData: { question, words },
    resourceLimits: { maxOldGenerationSizeMb: memory },
  })
  /** @type {NodeJS.Timeout | undefined} */
  let end
  const answer = new Promise((resolve, reject) => {
    const fail = (/** @type {string} */ name, message = name) =>
      reject(Object.assign(new Error(message), { name }))
    end = setTimeout(fail, timeLimit, 'tooLong')
    signal?.addEventListener('abort', () => fail('stopped'))
    worker.on('message', ({ progress, failure, answer }) => {
      if (progress !== undefined) onProgress?.(progress)
      else if (failure) fail(failure.name, failure.message)
      else resolve(answer)
    })
    worker.on('error', reject)
    worker.on('exit', () => fail('other', 'The thread has ended'))
  })
  // Whatever it was writing, it writes no more when the answer is known.
  return answer.finally(() => {
    clearTimeout(end)
    return worker.terminate()
  })
}
