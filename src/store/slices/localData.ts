/*
 * Collects the PQB files in a user's datasource folder that hold at least one network dataset. The
 * operation lists the files, asks the engine for the datasets of each in turn, and dispatches a
 * single finished list, which the reducer stores in place of the earlier one.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { type DatasetEntry, DatasetType, EngineType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import type { Done, Operation } from '../Operation'

export interface NetworkDatasource {
  /** The alias. */
  title: string
  /** Path of the data file. */
  server: string
  engineType: number
  data: (DatasetEntry & { title: string; parentTitle: string })[]
}

export const LOCAL_DATA_GET_DATASOURCES = createAction<NetworkDatasource[]>('LOCAL_DATA_GET_DATASOURCES')

/** The user's data files that hold networks. */
export const localData = createReducer<{ userPqbAndDs: NetworkDatasource[] }>({ userPqbAndDs: [] }, (on) => {
  on.addCase(LOCAL_DATA_GET_DATASOURCES, (state, { payload }) => {
    state.userPqbAndDs = payload
  })
})

export const getPqbAndDs =
  ({ userName }: { userName?: string }, done?: Done): Operation =>
  async (dispatch) => {
    const folder = accountFolder(userName) + ConstPath.RelativePath.Datasource
    const found: NetworkDatasource[] = []
    for (const { name, path } of await FileTools.getPathListByFilter(folder, {
      extension: 'pqb',
      type: 'file',
    })) {
      // Only the last extension goes: "roads.v2.pqb" becomes "roads.v2".
      const title = name.replace(/\.[^.]*$/, '')
      const server = await FileTools.appendingHomeDirectory(path)
      const source = { server, alias: title, engineType: EngineType.PQB }
      // No answer counts as no datasets, so such a file is left out like one without networks.
      const datasets = (await OMap.getDatasetsByExternalDatasource(source)) ?? []
      const data = datasets
        .filter(({ datasetType }) => datasetType === DatasetType.Network)
        .map((dataset) => ({ ...dataset, title: dataset.datasetName, parentTitle: dataset.datasourceName }))
      if (data.length > 0) found.push({ title, server, engineType: EngineType.PQB, data })
    }
    // Reached only after the whole scan: if a step before it rejects, the earlier list stays and
    // `done` isn't called.
    dispatch(LOCAL_DATA_GET_DATASOURCES(found))
    done?.()
  }
