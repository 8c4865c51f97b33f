import type { OverlayName } from '@/engine/analysis/overlay'
import { EventConst } from '@/engine/codes/EventConst'
import { InterpolationAlgorithmType } from '@/engine/codes/InterpolationAlgorithmType'
import { PixelFormat } from '@/engine/codes/PixelFormat'
import { SearchMode } from '@/engine/codes/SearchMode'
import { VariogramMode } from '@/engine/codes/VariogramMode'
import type { OnlineAnalysisResult } from '@/engine/online/serverAnalysis'
import type {
  AnalysisDataset,
  AnalysisOption,
  AnalysisResult,
  AnalysisWork,
} from '@/engine/services/OAnalyst'
import type { BufferRequest } from '@/older/engine/objects/analysisObjects'
import type { GisServer } from '@/platform/askGisServer'
import { forward } from './operations'
import { native } from './registry'
import { type Subscription, subscribe } from './subscribe'

/** What is laid over the source shows its result on the map unless the option record says otherwise. */
const overlay =
  (name: OverlayName) =>
  (
    source: AnalysisDataset,
    over: AnalysisDataset,
    result: AnalysisResult,
    option: AnalysisOption = {},
    work: AnalysisWork = {},
  ): Promise<boolean> => {
    option.showResult ??= true
    return native('OAnalyst')[name](source, over, result, option, work)
  }

let answered: ((outcome: OnlineAnalysisResult) => void) | undefined
let subscription: Subscription | undefined

/** An analysis on a GIS server: `done` hears once what came out. The latest one that was begun is heard of. */
const onServer =
  (name: 'densityOnline' | 'aggregatePointsOnline') =>
  (
    server: GisServer,
    order: object,
    done?: (outcome: OnlineAnalysisResult) => void,
    work: AnalysisWork = {},
  ): Promise<boolean> => {
    answered = done
    subscription ??= subscribe(EventConst.ONLINE_ANALYST_RESULT, (outcome) => {
      if (!answered) return
      const tell = answered
      answered = undefined
      subscription?.remove()
      subscription = undefined
      tell(outcome)
    })
    return native('OAnalyst')[name](server, order, work)
  }

/**
 * Analyses of datasets. Each makes a new dataset under a free name and answers once it is complete; what goes wrong
 * rejects, and then nothing was made. The last argument, which may be left out, tells progress and can stop the work.
 */
export const OAnalyst = {
  SearchMode,
  InterpolationAlgorithmType,
  PixelFormat,
  VariogramMode,
  ...forward('OAnalyst', {
    createBuffer: [],
    createMultiBuffer: [],
    thiessenAnalyst: [],
    interpolate: [],
  }),
  /** Shows zones around what is selected in a layer; rejects when there is nothing to show. */
  bufferAnalyst: (_map: object | null, layer: { _OVLayerId?: string }, request: BufferRequest) =>
    native('Objects')['JSBufferAnalyst.bufferSelected']!(layer._OVLayerId, request),
  /** Takes them off the map again, with all else that tools have drawn above it. */
  clear: () => native('OMap').clearTrackingLayer(),
  clip: overlay('clip'),
  erase: overlay('erase'),
  identity: overlay('identity'),
  intersect: overlay('intersect'),
  union: overlay('union'),
  update: overlay('update'),
  xOR: overlay('xOR'),
  /** Nothing without a server. */
  getOnlineAnalysisData: async (ip?: string, port: string | number = '', kind = 0) =>
    ip ? native('OAnalyst').getOnlineAnalysisData(ip, port, kind) : undefined,
  densityOnline: onServer('densityOnline'),
  aggregatePointsOnline: onServer('aggregatePointsOnline'),
}
