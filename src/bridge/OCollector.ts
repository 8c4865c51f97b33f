import { DatasetType } from '@/engine/codes/DatasetType'
import { OVCollectorType } from '@/engine/codes/OVCollectorType'
import { backgroundTimer } from '@/platform/backgroundTimer'
import type { PositionError } from '@/platform/position'
import { forward, guard, logFailure } from './operations'
import { native } from './registry'

export interface CollectionTarget {
  /** Collection goes into the dataset of this layer; otherwise into the one named below. */
  layerPath?: string
  /** Folder of the datasource file. */
  datasourcePath?: string
  datasourceName?: string
  datasetName?: string
  datasetType?: number
  /** A `GeoStyle`; the engine gets its JSON text. */
  style?: object
  /** What is collected there. An unfinished track says it again. */
  purpose?: object
}

const guestFolder = '/Quorvi/User/Customer/Data/Datasource/'
const none = -1
const trackModes: number[] = [OVCollectorType.LINE_GPS_PATH, OVCollectorType.REGION_GPS_PATH]

let currentMode = none
let track: object | undefined
/** When the running track got its last position, in ms since 1970. */
let heardAt: number | undefined

const chosen = (mode: number) => (mode < 0 ? currentMode : mode)

async function startTrack(): Promise<void> {
  const started = {}
  track = started
  heardAt = Date.now()
  const takePosition = async () => {
    await native('OCollector').addGPSPoint()
    if (track === started) heardAt = Date.now()
  }
  try {
    await takePosition()
  } catch (error) {
    // A receiver without a signal finds one on the way; a forbidden one never tells a position.
    if ((error as PositionError).code === 'denied') throw error
  }
  if (track !== started) return
  backgroundTimer.start(() => void takePosition().catch(() => {}))
}

function stopTrack(): void {
  track = undefined
  heardAt = undefined
  backgroundTimer.stop()
}

const guarded = guard('OCollector', {
  /** Fills in the caller's own record what it leaves out. */
  setDataset(target: CollectionTarget = {}) {
    target.datasourcePath ??= guestFolder
    target.datasourceName ??= ''
    target.datasetName ??= ''
    target.datasetType ??= DatasetType.POINT
    const style = target.style ? JSON.stringify(target.style) : ''
    return native('OCollector').setDataset({ ...target, style })
  },
  setStyle: (style: object) => native('OCollector').setStyle(JSON.stringify(style)),

  /** A track takes a position at once and then every two seconds. */
  async startCollect(mode = none): Promise<void> {
    stopTrack()
    currentMode = mode
    if (trackModes.includes(mode)) await startTrack()
  },
  async pauseCollect(): Promise<void> {
    currentMode = none
    stopTrack()
  },
  stopCollect() {
    currentMode = none
    stopTrack()
    return native('OCollector').stopCollect()
  },
  undo: (mode = none) => native('OCollector').undo(chosen(mode)),
  redo: (mode = none) => native('OCollector').redo(chosen(mode)),
})

const unguarded = {
  /** When the running track got its last position, in ms since 1970; nothing while none runs. */
  getTrackTime: () => heardAt,
  initCollect(mode = none) {
    stopTrack()
    currentMode = mode
    return native('OCollector').startCollect(mode)
  },
  /** What was collected is written, and the next object begins in the same mode. */
  async submit(mode = none) {
    const used = chosen(mode)
    const isWritten = await native('OCollector').submit(used)
    if (isWritten)
      native('OCollector')
        .startCollect(used)
        .catch((error: unknown) => logFailure('OCollector.startCollect', error))
    return isWritten
  },
  async getStyle(): Promise<object | undefined> {
    try {
      return JSON.parse(await native('OCollector').getStyle())
    } catch (error) {
      logFailure('OCollector.getStyle', error)
      return undefined
    }
  },
}

/** Collecting points, lines and regions by finger or by the device's position. */
export const OCollector = {
  ...forward('OCollector', {
    addGPSPoint: [],
    addInexactPoint: [],
    getPositionReport: [],
    countStored: [],
    getGPSPoint: [],
    cancel: [none],
    isCrossed: [],
    setFieldValues: [],
    dropSpareLayers: [],
    remove: [],
    removeByIds: [[]],

    /** Walks that a dead page or a closed tool left behind: listed, taken up again, or dropped. */
    getUnfinishedTracks: [],
    resumeTrack: [],
    discardTrack: [],
  }),
  ...guarded,
  ...unguarded,
}
