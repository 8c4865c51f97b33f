import type { Session } from '@/engine/session'
import { type DataWorker, startDataWorker } from '@/engine/worker/startDataWorker'
import { nameNotes } from '@/engine/workspace/nameNotes'
import { attachFiles, files as deviceFiles } from '@/platform/files/files'
import { events } from './events'

/** `setTileSettings` says where the tiles of online maps are, before the first one shows. */
export { isNamed, setTileSettings } from '@/engine/document/tileSources'

let files: DataWorker | undefined
let started: Promise<Session> | undefined
let account: string | undefined

/** Starts the worker that owns the device's files. */
export function startFiles(): DataWorker {
  if (files) return files
  files = startDataWorker()
  attachFiles(files)
  return files
}

/** The engine, started when it is first needed: one worker that owns the device's files, and one open map. */
export function engine(): Promise<Session> {
  started ??= start()
  return started
}

/** Says in whose folder the engine keeps maps and data, also before it is started. */
export function setAccount(folder: string): void {
  account = folder
  void started?.then((session) => session.setAccount(folder))
}

async function start(): Promise<Session> {
  const worker = startFiles()
  const { createSession } = await import('@/engine/session/createSession')
  const session = createSession(worker.service('data'), events)
  if (account) session.setAccount(account)
  await finishNames(session).catch((error: unknown) =>
    console.error('What got another name before is not known everywhere yet', error),
  )
  return session
}

/** The page may have ended while something got another name. */
async function finishNames({ data }: Session): Promise<void> {
  if ((await nameNotes(deviceFiles)).length === 0) return
  const { finishNewNames } = await import('@/engine/workspace/finishNewNames')
  await finishNewNames(data, deviceFiles)
}
