import { forward, guard } from '../operations'
import { nativeLater } from '../registry'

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
  copyNaviOnmFile: (paths: string[]) => nativeLater('OMap').copyNaviRuzFile(paths),
})

/** Road networks, and which of them know a place. */
export const networks = { ...forwarded, ...own }
