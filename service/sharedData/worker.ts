import { parentPort } from 'node:worker_threads'
import { createQueue } from '@/platform/queue'
import { SharedData } from './SharedData'

// Looks through shared data in a thread of its own: meanwhile nobody waits, and its end gives the memory back.
const shared = new SharedData((folder) => parentPort?.postMessage({ folder }))
const questions = {
  places: shared.findPlaces.bind(shared),
  way: shared.findWay.bind(shared),
}

/** One question at a time, so that it is known which file keeps everybody waiting. */
const inTurn = createQueue()

parentPort?.on('message', ({ id, question, words }) =>
  inTurn(async () => {
    try {
      const ask: (...words: unknown[]) => Promise<unknown> = questions[
        question as keyof typeof questions
      ] as never
      parentPort?.postMessage({ id, answer: await ask(...words) })
    } catch (error) {
      parentPort?.postMessage({ id, failure: (error as Error).message })
    }
  }),
)
