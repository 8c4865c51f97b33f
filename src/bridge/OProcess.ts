import { forward } from './operations'

/** The catalogue of coordinate systems, and the work that gives datasets another one. */
export const OProcess = forward('OProcess', {
  getGeoCoordSysTypes: [],
  getPrjCoordSysTypes: [],
  convertDataset: [],
  getAvailableDatasetNameByDatasource: [],
  setPrjCoordSys: [],
  hasPrjCoordSys: [],
  isFarFromCoordSys: [],
  getCoordSysFromText: [],
})
