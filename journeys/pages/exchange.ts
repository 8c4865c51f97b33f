/*
 * Wires a data worker, a session and the engine's operations together by hand and hangs them on
 * the window for scripts to call. The operations share one session, so a datasource opened through
 * one of them is there for the others. File access is attached to the worker's channel before the
 * session takes its data service from it.
 */
import { plainField } from '../../src/engine/data/plainField'
import type { DataService } from '../../src/engine/data/types'
import { wgs84 } from '../../src/engine/geometry/crs'
import { planeArea } from '../../src/engine/geometry/planeArea'
import { piecesOf, type Region } from '../../src/engine/geometry/region'
import { openNetwork } from '../../src/engine/roads/openNetwork'
import { createNetworkOperations } from '../../src/engine/services/networks'
import { createOAnalyst } from '../../src/engine/services/OAnalyst'
import { createODatasource } from '../../src/engine/services/ODatasource'
import { createOProcess } from '../../src/engine/services/OProcess'
import { createSession } from '../../src/engine/session/createSession'
import { createSideWork, intoDatasource } from '../../src/engine/worker/sideWork'
import { startDataWorker } from '../../src/engine/worker/startDataWorker'
import { attachFiles, files } from '../../src/platform/files/files'
import { fileForDevice } from '../../src/screens/mine/sharing/fileForDevice'

const channel = startDataWorker()
attachFiles(channel)
/**
 * Every data call goes through this one service, those of the operations as well as those made
 * directly on `exchange.data`.
 */
const session = createSession(channel.service<DataService>('data'))

/**
 * One instance serves processing, analysis and networks, and the page exposes the same one.
 */
const sideWork = createSideWork(session.data, files)

/** Data that come in and go out, in a page without the application around it. */
const exchange = {
  ...createODatasource(session),
  ...createOProcess(session, sideWork),
  analyst: createOAnalyst(session, files, sideWork),
  networks: createNetworkOperations(session, files, sideWork),
  openNetwork,
  sideWork,
  intoDatasource,
  session,
  data: session.data,
  files,
  fileForDevice,
  plainField,
  wgs84,
  /** In squares of the data's own unit. */
  planeSize: (region: unknown) =>
    piecesOf(region as Region).reduce((sum, rings) => sum + planeArea(rings), 0),
}
/**
 * Derived from the object, so callers typed with it follow each change above.
 */
export type Exchange = typeof exchange
;(window as unknown as { exchange: Exchange }).exchange = exchange
