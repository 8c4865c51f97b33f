import type { Session } from '@/engine/session'
import { startDataWorker } from '@/engine/worker/startDataWorker'
import { attachFiles } from '@/platform/files/files'
import { events } from './events'

let started: Promise<Session> | undefined

/** The engine, started when it is first needed: one worker that owns the device's files, and one open map. */
export function engine(): Promise<Session> {
  started ??= start()
  return started
}

async function start(): Promise<Session> {
  const worker = startDataWorker()
  attachFiles(worker)
  // The worker comes up meanwhile, and whoever only wants files doesn't wait for this.
  const { createSession } = await import('@/engine/session/createSession')
  return createSession(worker.service('data'), events)
}
