/*
 * Nothing here runs: it only names, in types, the operations that each service offers through a
 * worker channel. The shapes are taken from what the create functions return, so an operation that
 * is renamed there is a compile error for whoever calls it under the old name.
 */
import type { createDisplayOperations } from '@/engine/services/display'
import type { createLayerOperations } from '@/engine/services/layers'
import type { createODatasource } from '@/engine/services/ODatasource'
import type { createOMessageService } from '@/engine/services/OMessageService'
import type { createPlotOperations } from '@/engine/services/OPlot'
import type { createRoadCollecting } from '@/engine/services/roadCollecting'
import type { createSymbolOperations } from '@/engine/services/symbolLibraries'
import type { createWorkspaceOperations } from '@/engine/services/workspace'
import type { Remote } from '@/platform/worker/channel'

/**
 * The `never[]` lets a maker with parameters of its own fit the constraint; `object` would be
 * refused by none of them.
 */
type Operations<Make extends (...args: never[]) => object> = ReturnType<Make>

/** The services that everybody else uses: the objects are another way to the same engine. */
export interface Services {
  /**
   * The last two sets are picked by name, so an operation added to either is not offered here
   * until its name is added too.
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
