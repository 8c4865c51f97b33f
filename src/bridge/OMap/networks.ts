import { guard, later } from '../operations'
import { nativeLater } from '../registry'

const unbuilt = later('OMap', [
  'createNavDatasource',
  'buildOutdoorNetwork',
  'getAllNavData',
  'getPointBelongs',
  'isInBounds',
  'isIndoorPoint',
  'queryFieldInfos',
  'getAllLineDatasets',
  'hasLineDataset',
])

const own = guard('OMap', {
  copyNaviOnmFile: (paths: string[]) => nativeLater('OMap').copyNaviRuzFile(paths),
})

/** Road networks, and which of them know a place. */
export const networks = { ...unbuilt, ...own }
