/*
 * Gathers the datasource and dataset calls that become part of `OMap`, though they go to the
 * `ODatasource` service. Plain calls are forwarded with their defaults. Others first choose an
 * engine method or drop a call that lacks what it needs, and the search for a free dataset name
 * asks the engine repeatedly.
 */
import type { DatasetKind } from '@/engine/codes/DatasetType'
import type { Connection } from '@/engine/services/ODatasource'
import { forward, guard, logFailure } from '../operations'
import { native } from '../registry'

/**
 * Each list holds defaults by position, with undefined where there is none: `importDataset` fills
 * in only its fourth argument.
 */
const forwarded = forward('ODatasource', {
  createDatasource: [{}],
  createDatasourceFile: [{}],
  prepareImport: [],
  prepareExport: [],
  lookThrough: [],
  dropUnplaced: [],
  importDataset: [undefined, undefined, undefined, {}],
  exportDataset: [],
  isPrgCoordSysWGS1984: [],
  removeDatasetByName: [],
  getMapsShowing: [],
  copyDataset: [],
  getDatasources: [],
  getDatasetsByDatasource: [undefined, false],
  getNamesOnMaps: [],
  getDatasetsByExternalDatasource: [],
  getDatasetsByWorkspaceDatasource: [],
  getDatasetToGeoJson: [],
  importDatasetFromGeoJson: [],
  getDatasetBounds: [],
  buildPyramid: [],
  updataStatistics: [],
  importMapCache: [],
  packMedia: [],
  takeMedia: [],
  importMarks: [],
})

const own = guard('ODatasource', {
  // Its name differs from `OMap.openDatasource`, which goes to the map service; both end up in the
  // same object.
  openDatasource2: (connection: Connection = {}) => native('ODatasource').openDatasource(connection),
  // Both aliases must be non-empty, or the engine isn't called.
  renameDatasource: (alias = '', newAlias = '') =>
    alias && newAlias ? native('ODatasource').renameDatasource(alias, newAlias) : undefined,
  /** The empty alias stands for all datasources of the map that was closed last. */
  closeDatasource(datasource: number | string | null = '') {
    // Told apart by type and not by truth, so that place 0 and the empty alias both get through.
    if (typeof datasource === 'number') return native('ODatasource').closeDatasourceByIndex(datasource)
    if (typeof datasource === 'string') return native('ODatasource').closeDatasourceByAlias(datasource)
    return undefined
  },
  // An empty or omitted path makes no call.
  deleteDatasource: (path = '') => (path ? native('ODatasource').deleteDatasource(path) : undefined),
  getFieldInfos(
    dataset: Connection & { datasetName: string },
    filter?: { typeFilter?: number[] } | null,
    flag = true,
  ) {
    // A null or empty record never reaches the engine; the caller gets undefined and a warning in
    // the console.
    if (dataset && Object.keys(dataset).length > 0)
      return native('ODatasource').getFieldInfos(dataset, filter, flag)
    console.warn('data is null')
    return undefined
  },
})

const unguarded = {
  createDataset: (alias: string, name: string, type: DatasetKind) =>
    native('ODatasource').createDataset(alias, name, type),
  deleteDataset: (alias: string, name: string) => native('ODatasource').deleteDataset(alias, name),
  isAvailableDatasetName: (alias: string, name: string) =>
    native('ODatasource').isAvailableDatasetName(alias, name),

  /** The base name or, when it is taken, the first free one of "Name_1", "Name_2" and so on. */
  async getAvailableDatasetName(alias: string, baseName: string): Promise<string | undefined> {
    try {
      let name = baseName
      // The suffix is always put on the base name, so it doesn't pile up: "Buffer", "Buffer_1",
      // "Buffer_2". Each answer is awaited before the next name is tried.
      for (let count = 1; !(await native('ODatasource').isAvailableDatasetName(alias, name)); count++)
        name = `${baseName}_${count}`
      return name
    } catch (error) {
      // A failed question ends the search, so callers must be ready for undefined instead of a
      // name.
      logFailure('ODatasource.getAvailableDatasetName', error)
      return undefined
    }
  },
}

export const datasources = { ...forwarded, ...own, ...unguarded }
