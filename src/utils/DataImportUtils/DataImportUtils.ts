import { EngineType, OMap } from '@/bridge/EngineBridge'
import { getExternalData } from './externalData'
import { getAvailableFileName } from './getAvailableFileName'
import {
  importColor,
  importDataset,
  importDatasource,
  importExternalData,
  importOCI,
  importPlotLib,
  importSymbol,
  importWorkspace,
  importWorkspace3D,
  lookThrough,
} from './importers'
import { getLocalData } from './localData'

/** Finds data that came from outside, takes them into an account, and lists what an account has. */
export const DataImportUtils = {
  getExternalData,
  getLocalData,
  /** Makes an empty datasource for the marks of a user, without opening it. */
  createDatasourceFile: ({ userName = '' }: { userName?: string }, server: string) =>
    OMap.createDatasourceFile({
      server,
      engineType: EngineType.PQB,
      alias: `Label_${userName}#`,
      description: 'Label',
    }),
  importExternalData,
  lookThrough,
  importDataset,
  importPlotLib,
  importWorkspace,
  importWorkspace3D,
  importDatasource,
  importOCI,
  importColor,
  importSymbol,
  getAvailableFileName,
}
