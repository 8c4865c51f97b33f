import type { Session } from '@/engine/session'
import { createSession } from '@/engine/session/createSession'
import { startDataWorker } from '@/engine/worker/startDataWorker'
import { attachFiles } from '@/platform/files/files'
import { events } from './events'

let started: Session | undefined

/** The engine, started when it is first needed: one worker that owns the device's files, and one open map. */
export async function engine(): Promise<Session> {
  started ??= start()
  return started
}

function start(): Session {
  const worker = startDataWorker()
  attachFiles(worker)
  return createSession(worker.service('data'), events)
}
