/*
 * Gives types to the four services that the objects call through Remote. Each is derived from what
 * its creating function returns, so a changed operation shows here without a second declaration,
 * and the imports, being types, load none of the services.
 */
import type { Remote } from '@/platform/worker/channel'
import type { createDisplayOperations } from '../services/display'
import type { createLayerOperations } from '../services/layers'
import type { createODatasource } from '../services/ODatasource'
import type { createOMessageService } from '../services/OMessageService'
import type { createPlotOperations } from '../services/OPlot'
import type { createRoadCollecting } from '../services/roadCollecting'
import type { createSymbolOperations } from '../services/symbolLibraries'
import type { createWorkspaceOperations } from '../services/workspace'

/**
 * Parameters of type never[] let functions with whatever parameters fit, since only the result
 * matters here.
 */
type Operations<Make extends (...args: never[]) => object> = ReturnType<Make>

/** The services that everybody else uses: the objects are another way to the same engine. */
export interface Services {
  /**
   * Three sets of operations are joined whole. Of the symbol and road operations just the picked
   * names can be called, so another one has to be added to its list first.
   */
  readonly OMap: Remote<
    Operations<typeof createWorkspaceOperations> &
      Operations<typeof createDisplayOperations> &
      Operations<typeof createLayerOperations> &
      Pick<
        Operations<typeof createSymbolOperations>,
        'changeSymbolLibrary' | 'readSymbolLibrary' | 'symbolsDrawn'
      > &
      Pick<Operations<typeof createRoadCollecting>, 'modifyDatasetName'>
  >
  readonly OMessageService: Remote<Operations<typeof createOMessageService>>
  readonly OPlot: Remote<Operations<typeof createPlotOperations>>
  readonly ODatasource: Remote<Operations<typeof createODatasource>>
}
