import { parentPort } from 'node:worker_threads'
import { SharedData } from './SharedData'

// Looks through shared data in a thread of its own: meanwhile nobody waits, and its end gives the memory back.
const shared = new SharedData()
const questions = {
  places: shared.findPlaces.bind(shared),
  way: shared.findWay.bind(shared),
}

parentPort?.on('message', async ({ id, question, words }) => {
  try {
    const ask: (...words: unknown[]) => Promise<unknown> = questions[
      question as keyof typeof questions
    ] as never
    parentPort?.postMessage({ id, answer: await ask(...words) })
  } catch (error) {
    parentPort?.postMessage({ id, failure: (error as Error).message })
  }
})
