/*
 * Builds the calls for line datasets, position recording and line editing from a table of names,
 * each with an empty argument list. `buildNetwork` is made by `later` instead of `forward`, and
 * both groups are merged into one object.
 */
import { forward, later } from '../operations'

const forwarded = forward('OMap', {
  addNetWorkDataset: [],
  removeNetworkDataset: [],
  createDefaultDataset: [],
  setCurrentDataset: [],
  getLineDataset: [],
  mergeDataset: [],
  modifyDatasetName: [],
  deleteDatasetAndLayer: [],
  startGpsIncrement: [],
  gpsBegin: [],
  addGPSRecordset: [],
  clearIncrementPoints: [],
  cancelIncrement: [],
  submitIncrement: [],
  undoIncrement: [],
  redoIncrement: [],
  changeLineDirection: [],
  extendLine: [],
  trimLine: [],
  lineSplitByLine: [],
  pointSplitLine: [],
  resampleLine: [],
  smoothLine: [],
  drawSelectedLineOnTrackingLayer: [],
})

const unbuilt = later('OMap', ['buildNetwork'])

/** Roads collected by position and by finger, and the ways to clean them up. */
export const roadCollecting = { ...forwarded, ...unbuilt }
