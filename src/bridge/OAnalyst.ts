import type { OverlayName } from '@/engine/analysis/overlay'
import { InterpolationAlgorithmType } from '@/engine/codes/InterpolationAlgorithmType'
import { PixelFormat } from '@/engine/codes/PixelFormat'
import { SearchMode } from '@/engine/codes/SearchMode'
import { VariogramMode } from '@/engine/codes/VariogramMode'
import type {
  AnalysisDataset,
  AnalysisOption,
  AnalysisResult,
  AnalysisWork,
} from '@/engine/services/OAnalyst'
import { forward, later } from './operations'
import { native } from './registry'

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
  clip: overlay('clip'),
  erase: overlay('erase'),
  identity: overlay('identity'),
  intersect: overlay('intersect'),
  union: overlay('union'),
  update: overlay('update'),
  xOR: overlay('xOR'),
  ...later('OAnalyst', ['getOnlineAnalysisData', 'densityOnline', 'aggregatePointsOnline']),
}
