import { plainField } from '../../src/engine/data/plainField'
import type { DataService } from '../../src/engine/data/types'
import { webMercator, wgs84 } from '../../src/engine/geometry/crs'
import { startDataWorker } from '../../src/engine/worker/startDataWorker'
import { attachFiles, files } from '../../src/platform/files/files'

const channel = startDataWorker()
attachFiles(channel)

/** The data side of the engine, in a page without the application around it. */
const engine = { data: channel.service<DataService>('data'), files, plainField, wgs84, webMercator }
export type Engine = typeof engine
;(window as unknown as { engine: Engine }).engine = engine
