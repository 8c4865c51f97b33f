/*
 * Gathers the calls on layers, attributes, selection, editing and map history that become part of
 * `OMap`. Most are forwarded to the map service unchanged. The history methods choose between
 * engine methods by which arguments were given, and the selection style is turned into JSON text
 * on the way.
 */
import { forward, guard } from '../operations'
import { native } from '../registry'

const forwarded = forward('OMap', {
  getLayersByType: [],
  getLayersByGroupPath: [],
  getLayersNames: [],
  addLayer: [],
  addLayers: [],
  removeLayer: [],
  removeAllLayer: [],
  ungroupLayer: [],
  renameLayer: [],
  moveUpLayer: [],
  moveDownLayer: [],
  moveToTop: [],
  moveToBottom: [],
  setLayerVisible: [],
  showLayer: [],
  getZoomToLayer: [],
  setLayerEditable: [],
  setLayerSelectable: [],
  setLayerSnapable: [],
  setLayerFullView: [],
  setLayerStyle: [],
  getMinVisibleScale: [],
  getMaxVisibleScale: [],
  setMinVisibleScale: [],
  setMaxVisibleScale: [],
  getImageDisplayMode: [],
  getImageStretchType: [],
  setImageDisplayMode: [],
  setImageStretchType: [],
  getLayerAsXML: [],
  getXMLLayerData: [],
  insertXMLLayer: [],

  getLayerAttribute: [],
  searchLayerAttribute: [],
  getSelectionAttributeByLayer: [],
  searchSelectionAttribute: [],
  setLayerFieldInfo: [],
  addAttributeFieldInfo: [],
  removeRecordsetFieldInfo: [],
  getFieldUses: [],
  getScenesOfField: [],
  statistic: [],
  addRecordset: [],
  addTextRecordset: [],

  setAction: [],
  getAction: [],
  clearSelection: [],
  selectObj: [],
  selectObjs: [],
  appointEditGeometry: [],
  uncoverEdited: [],
  hasUnsavedEdit: [],
  hasCrossing: [],
  getUnfinishedEdits: [],
  resumeEdit: [],
  discardEdit: [],
  setTrackingLayer: [],
  noteMap: [],
  giveMapBack: [],
  addMapHistory: [],
  getMapHistoryCount: [],
  getMapHistoryCurrentIndex: [],
})

const own = guard('OMap', {
  /** The style is a `GeoStyle`. */
  setSelectionStyle: (layerPath = '', style: object = {}) =>
    native('OMap').setSelectionStyle(layerPath, JSON.stringify(style)),
  // Compared with undefined because 0 is a valid index: `undo(0)` must not become a single step
  // back.
  undo: (index?: number) =>
    index === undefined ? native('OMap').undo() : native('OMap').undoWithIndex(index),
  redo: (index?: number) =>
    index === undefined ? native('OMap').redo() : native('OMap').redoWithIndex(index),
  removeHistory(first?: number, last?: number) {
    // Without either end nothing is removed, and the answer is false; forgetting everything is
    // left to `clearHistory`.
    if (first === undefined && last === undefined) return false
    const map = native('OMap')
    // A first index alone removes that one entry, and a last index alone starts the range at 0:
    // (2, 5) gives `removeRange(2, 5)`, (3) gives `remove(3)`, and (undefined, 4) gives
    // `removeRange(0, 4)`.
    return last === undefined ? map.remove(first!) : map.removeRange(first ?? 0, last)
  },
  clearHistory: () => native('OMap').clear(),
})

/**
 * These hand back the service's own promise, so a rejection reaches whoever called.
 */
const unguarded = {
  submit: () => native('OMap').submit(),
  cancel: () => native('OMap').cancel(),
}

export const layers = { ...forwarded, ...own, ...unguarded }
