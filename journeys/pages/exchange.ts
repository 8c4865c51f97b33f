import type { DataService } from '../../src/engine/data/types'
import { createODatasource } from '../../src/engine/services/ODatasource'
import { createSession } from '../../src/engine/session/createSession'
import { startDataWorker } from '../../src/engine/worker/startDataWorker'
import { attachFiles, files } from '../../src/platform/files/files'

const channel = startDataWorker()
attachFiles(channel)
const session = createSession(channel.service<DataService>('data'))

/** Data that come in and go out, in a page without the application around it. */
const exchange = { session, data: session.data, files, ...createODatasource(session) }
export type Exchange = typeof exchange
;(window as unknown as { exchange: Exchange }).exchange = exchange
