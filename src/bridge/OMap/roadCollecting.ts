import { later } from '../operations'

/** Roads collected by position and by finger, and the ways to clean them up. */
export const roadCollecting = later('OMap', [
  'addNetWorkDataset',
  'removeNetworkDataset',
  'buildNetwork',
  'createDefaultDataset',
  'setCurrentDataset',
  'getLineDataset',
  'mergeDataset',
  'modifyDatasetName',
  'deleteDatasetAndLayer',
  'startGpsIncrement',
  'gpsBegin',
  'addGPSRecordset',
  'clearIncrementPoints',
  'cancelIncrement',
  'submitIncrement',
  'undoIncrement',
  'redoIncrement',
  'changeLineDirection',
  'extendLine',
  'trimLine',
  'lineSplitByLine',
  'pointSplitLine',
  'resampleLine',
  'smoothLine',
])
