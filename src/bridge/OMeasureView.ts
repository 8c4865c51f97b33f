import { ArEvent } from '@/engine/codes/ArEvent'
import { forward } from './operations'
import { type Subscription, subscribe } from './subscribe'

const shared = {
  isSupportedARCore: [],
  initMeasureCollector: [],
  fixedPosition: [],
  setMeasureMode: [],
  setFlagType: [],
  addNewRecord: [],
  undoDraw: [],
  clearAll: [],
  hasDrawing: [],
  saveDataset: [],
  setEnableSupport: [],
  startARSession: [],
  endARSession: [],
  dispose: [],
} as const

/** What is told while something is measured from point to point. Lengths are metres. */
export interface MeasureReadings {
  /** To what the device points at. */
  current?: number
  /** From there to the last point. */
  tolast?: number
  total?: number
  totalArea?: number
  /** The ground has been found. */
  isFound?: boolean
}

/** Measures lengths and areas from point to point in the camera's picture. */
export const OMeasureView = {
  ...forward('OMeasureView', shared),
  onReadings(listener: (readings: MeasureReadings) => void): Subscription {
    const subscriptions = [
      ...([ArEvent.DISTANCE, ArEvent.TO_LAST, ArEvent.TOTAL_LENGTH, ArEvent.TOTAL_AREA] as const).map(
        (event) => subscribe(event, listener),
      ),
      subscribe(ArEvent.SEARCHING, () => listener({ isFound: false })),
      subscribe(ArEvent.FOUND, () => listener({ isFound: true })),
    ]
    return {
      remove() {
        for (const subscription of subscriptions) subscription.remove()
      },
    }
  },
}

/** Measures lengths, areas and heights in the camera's picture, and draws into datasets. */
export const OMeasureAreaView = {
  ...forward('OMeasureAreaView', { ...shared, continuousDraw: [] }),
  /** The listener gets a text with its unit. */
  onHeight: (listener: (event: { currentHeight: string }) => void) => subscribe(ArEvent.HEIGHT, listener),
  /** Told when a tap has found no ground. */
  onMiss: (listener: () => void) => subscribe(ArEvent.SEARCHING, listener),
}
