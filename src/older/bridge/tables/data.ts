/*
 * Describes workspaces, datasources, datasets, recordsets and the connection details that lead to
 * them. Control mostly runs down a chain: a workspace gives a datasource, that gives a dataset,
 * and that gives a vector dataset with its recordsets, with the answered id made into an object of
 * the next class. Few operations need code of their own; these either choose what is sent by the
 * argument or reshape the answer. No state is kept here.
 */
import { EncodeType } from '@/engine/codes/EncodeType'
import type { DatasetQuery } from '@/older/engine/objects/queryDataset'
import { type LegacyList, listOf } from '../lists'
import type { ClassTable } from '../makeClasses'
import { nameOf } from '../nameOf'

/**
 * The three spreads merge into one flat object, and the grouping has no meaning at run time.
 * Callers reach these through Dataset's TYPE constant, so the mixed upper and lower case of the
 * keys is part of what they use. The numbers have gaps and must not be renumbered.
 */
const datasetTypes = {
  ...{ TABULAR: 0, POINT: 1, LINE: 3, Network: 4, REGION: 5, TEXT: 7, IMAGE: 81, GRID: 83, DEM: 84 },
  ...{ WMS: 86, WCS: 87, POINT3D: 101, LINE3D: 103, REGION3D: 105, CAD: 149, WFS: 151 },
  ...{ NETWORK3D: 205, NdfVector: 500 },
} as const

/**
 * The keys are also the names used in makes, here and in other tables: Recordset and PrjCoordSys
 * are made from map operations as well. The satisfies clause checks the shape while as const keeps
 * the exact strings and numbers in the type.
 */
export const data = {
  Workspace: {
    operations: {
      createObj: { free: true, makes: 'Workspace', answers: 'workspaceId' },
      open: { answers: '*' },
      saveWorkspace: { answers: '*' },
      closeWorkspace: { answers: '*' },
      getConnectionInfo: { makes: 'WorkspaceConnectionInfo', answers: 'ID' },
      getDatasourcesCount: { answers: '*' },
      getDatasource: { makes: 'Datasource', answers: 'datasourceId' },
      getDatasourceAlias: { answers: '*' },
      getDatasources: {
        // The answer is a plain array of aliases, but callers get an object with two methods. It
        // holds on to that array, so it shows the datasources as they were when asked; a later
        // opening or closing needs a new call.
        reads: (aliases: string[]) => ({
          // Async though the length is already known, so callers have to await it.
          getCount: async () => aliases.length,
          // Indexes start at 0: with ['a', 'b'], index 1 gives 'b' and index 2 gives undefined
          // instead of throwing.
          getAlias: async (index: number) => aliases[index],
        }),
      },
      renameDatasource: { answers: '*' },
      closeDatasource: { answers: '*' },
      createDatasource: { answers: '*' },
      getMaps: { reads: (names: string[]): LegacyList<string> => listOf(names) },
    },
  },
  Datasource: {
    operations: {
      getAlias: { answers: '*' },
      isOpened: { answers: '*' },
      isReadOnly: { answers: '*' },
      getDatasetCount: { answers: '*' },
      getDataset: { makes: 'Dataset', answers: 'datasetId' },
      getAvailableDatasetName: { answers: '*' },
      createDatasetVector: {
        takes: ['_OVDatasetVectorInfoId'],
        makes: 'DatasetVector',
        answers: 'datasetVectorId',
      },
      deleteDataset: { answers: '*' },
      getConnectionInfo: { makes: 'DatasourceConnectionInfo', answers: 'datasourceConnectionInfoId' },
    },
  },
  DatasetVector: {
    operations: {
      getName: { answers: '*' },
      getType: { answers: '*' },
      getChildDataset: { makes: 'DatasetVector', answers: 'datasetVectorId' },
      getRecordset: { makes: 'Recordset', answers: 'recordsetId' },
      getFieldInfos: { answers: '*' },
      addFieldInfo: { answers: '*' },
      changeFieldInfo: { answers: '*' },
      removeFieldInfo: { answers: '*' },
      query: {
        // An object that has the id key is replaced by its id, any other object is sent whole as
        // the query itself. The test is for the key, not its value, so a key holding undefined
        // sends undefined. Without an argument an empty object is sent; null gets no default and
        // makes the in test throw.
        plan: (parameter: DatasetQuery | { _OVQueryParameterId?: string } = {}) => [
          'query',
          '_OVQueryParameterId' in parameter ? parameter._OVQueryParameterId : parameter,
        ],
        answers: '*',
      },
      setFieldValuesByNames: { answers: '*' },
    },
  },
  Dataset: {
    constants: { TYPE: datasetTypes },
    operations: {
      toDatasetVector: { makes: 'DatasetVector', answers: 'datasetVectorId' },
      getPrjCoordSys: { makes: 'PrjCoordSys', answers: 'prjCoordSysId' },
      openDataset: { answers: 'opened' },
      isopen: { answers: 'opened' },
      isReadOnly: { answers: '*' },
      getName: { calls: 'DSgetName', answers: 'name' },
      setName: {},
      setReadOnly: {},
      getType: { answers: 'type' },
      getDatasource: { makes: 'Datasource', answers: 'datasourceId' },
      getEncodeType: {
        // Takes the type out of the answer first, so the answer has to be an object; the number
        // alone would not do.
        reads: ({ type }: { type: number }) => nameOf(EncodeType, type, 'Unknown Encode Type'),
      },
      close: {},
    },
  },
  DatasetVectorInfo: {
    operations: {
      createObjByNameType: { free: true, makes: 'DatasetVectorInfo', answers: 'datasetVectorInfoId' },
    },
  },
  DatasourceConnectionInfo: {
    operations: {
      createObj: { free: true, makes: 'DatasourceConnectionInfo', answers: 'datasourceConnectionInfoId' },
      setServer: {},
      setEngineType: {},
      setAlias: {},
      getServer: { answers: '*' },
      getEngineType: { answers: '*' },
      getAlias: { answers: '*' },
    },
  },
  WorkspaceConnectionInfo: {
    operations: {
      createJSObj: { free: true, makes: 'WorkspaceConnectionInfo', answers: 'ID' },
      setType: {},
      setServer: {},
      setName: {},
      setUser: {},
      setPassWord: {},
      getType: { answers: 'Type' },
      getServer: { answers: 'Server' },
      getName: { answers: 'Name' },
      getUser: { answers: 'User' },
      getPassword: { answers: 'Password' },
    },
  },
  Recordset: {
    operations: {
      moveFirst: {},
      moveNext: {},
      moveLast: {},
      isEOF: { answers: '*' },
      getGeometry: { makes: 'Geometry', answers: 'geometryId' },
      getFieldInfo: { answers: '*' },
      getFieldInfosArray: { answers: '*' },
      getDataset: { makes: 'Dataset', answers: 'datasetId' },
      setFieldValuesByNames: { answers: '*' },
      dispose: {},
    },
  },
  PrjCoordSys: {
    operations: {
      createObj: {
        free: true,
        // The test is for truth, not for presence: 0 and a missing type both give ['createObj']
        // with no argument, while 1 gives ['createObjWithType', 1].
        plan: (type?: number) => (type ? (['createObjWithType', type] as const) : (['createObj'] as const)),
        makes: 'PrjCoordSys',
        answers: '*',
      },
      getType: { answers: '*' },
      setType: {},
    },
  },
} as const satisfies Record<string, ClassTable>
