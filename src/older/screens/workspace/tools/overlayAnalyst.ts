/*
 * Runs one of the overlay operations on two vector datasets and stores the outcome as a new
 * dataset in the workspace's first datasource. It finds a free name, creates an empty dataset
 * under it, lets the engine fill that dataset, and returns the names under which dataset and layer
 * can be found. When a step yields nothing, the user gets a message and the caller gets undefined.
 */
import {
  type DatasetVector,
  DatasetVectorInfo,
  OverlayAnalyst,
  OverlayAnalystParameter,
  type Workspace,
} from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

/**
 * These strings are also the names of the engine's methods, called by index below, and the stem of
 * the result's name. Their spelling, 'xOR' included, has to match the engine.
 */
export const overlayMethods = ['clip', 'erase', 'intersect', 'identity', 'union', 'update', 'xOR'] as const
export type OverlayMethod = (typeof overlayMethods)[number]

export interface OverlayRequest {
  workspace: Workspace
  method: OverlayMethod
  dataset: DatasetVector
  targetDataset: DatasetVector
}

export interface OverlayResult {
  result: true
  resultDatasetName: string
  resultLayerName: string
}

/** Lays one dataset over another; the result is a new one in the first datasource. What fails leaves nothing. */
export const overlayAnalyst = {
  async analyst({
    workspace,
    method,
    dataset,
    targetDataset,
  }: OverlayRequest): Promise<OverlayResult | undefined> {
    const datasource = await workspace.getDatasource(0)
    // The list is checked at run time too, so an unknown method gives false as the name and ends
    // in the failure message.
    const name = overlayMethods.includes(method) && (await datasource?.getAvailableDatasetName(method))
    const type = await dataset.getType()
    const parameter = await new OverlayAnalystParameter().createObj()
    // The type is compared with undefined because a plain truth test would also turn away a type
    // numbered 0.
    if (datasource && name && type !== undefined && parameter) {
      await parameter.setTolerance(1.1074e-6)
      await parameter.setOperationRetainedFields(['ClassID'])
      await parameter.setSourceRetainedFields(['Name'])
      const info = await new DatasetVectorInfo().createObjByNameType(name, type)
      const prepared = info && (await datasource.createDatasetVector(info))
      const isDone =
        prepared && (await new OverlayAnalyst()[method](dataset, targetDataset, prepared, parameter))
      // A dataset named clip in a datasource with the alias work gives "clip@work". clearOverlay
      // later removes the layer by this name.
      const resultLayerName = `${name}@${await datasource.getAlias()}`
      if (isDone) return { result: true, resultDatasetName: name, resultLayerName }
      if (prepared) await datasource.deleteDataset(name)
    }
    Toast.show(words().Analyst_Prompt.ANALYSIS_FAIL)
    return undefined
  },
}
