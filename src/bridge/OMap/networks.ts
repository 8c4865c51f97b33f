/*
 * Forwards queries about navigation data and line datasets to the engine by name, and adds one
 * call that the engine knows under another name, `copyNaviRuzFile`.
 */
import { forward, guard } from '../operations'
import { native } from '../registry'

const forwarded = forward('OMap', {
  createNavDatasource: [],
  buildOutdoorNetwork: [undefined, {}],
  getAllNavData: [],
  getPointBelongs: [],
  isInBounds: [],
  isIndoorPoint: [],
  queryFieldInfos: [],
  getAllLineDatasets: [],
  hasLineDataset: [],
})

const own = guard('OMap', {
  copyNaviOnmFile: (paths: string[], account?: string) => native('OMap').copyNaviRuzFile(paths, account),
})

/** Road networks, and which of them know a place. */
export const networks = { ...forwarded, ...own }
