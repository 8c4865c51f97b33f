import { parentPort, workerData } from 'node:worker_threads'
import { analyse } from './analyse'
import { pointSets } from './pointSets'

// One question, in a thread of its own: however long it takes, nobody else waits, and its end gives the memory back.
const tell = (() => {
  let told = 0
  return (progress: number) => {
    if (progress - told < 0.01) return
    told = progress
    parentPort?.postMessage({ progress })
  }
})()
const questions = {
  pointSets,
  analyse: (...[kind, set, order, target]: Parameters<typeof analyse>) =>
    analyse(kind, set, order, target, tell),
}
const { question, words } = workerData as { question: keyof typeof questions; words: never[] }
try {
  const ask: (...words: never[]) => Promise<unknown> = questions[question]
  parentPort?.postMessage({ answer: await ask(...words) })
} catch (error) {
  const { name, message } = error as Error
  parentPort?.postMessage({ failure: { name, message } })
}
