/*
 * Gathers the calls for tagging datasets and their styles, callouts, tracks and user geometry.
 * Those listed in the table keep their names on the way to the engine. Two are written out because
 * the engine has other names for them: `setCenterCallout` calls `toLocationPoint`, and
 * `getPQBNameOfLabel` calls `getZOVNameOfLabel`.
 */
import type { SearchResult } from '@/engine/services/tagging'
import { forward, guard } from '../operations'
import { native } from '../registry'

/**
 * The entries of an array go by argument position, and `undefined` holds a place that has no value
 * of its own. In `newTaggingDataset`, `true` therefore belongs to the third argument and 'normal'
 * to the fourth, so changing the order of arguments means changing the array too.
 */
const forwarded = forward('OMap', {
  hasDefaultTagging: [],
  newTaggingDataset: [undefined, undefined, true, 'normal'],
  openTaggingDataset: [],
  getCurrentTaggingLayer: [],
  getTaggingLayers: [],
  getTaggingLayerCount: [],
  setTaggingGrid: [],
  setTaggingSymbolID: [],
  setTaggingMarkerColor: [],
  setTaggingLineColor: [],
  setTaggingFillForeColor: [],
  setTaggingMarkerSize: [],
  setTaggingLineWidth: [],
  setTaggingAngle: [],
  setTaggingAlpha: [],
  setTaggingTextColor: [],
  setTaggingTextSize: [],
  setTaggingTextAngle: [],
  setTaggingTextFont: [],
  getTaggingMarkerSize: [],
  getTaggingLineWidth: [],
  getTaggingAngle: [],
  getTaggingAlpha: [],
  getTaggingTextSize: [],
  getTaggingTextAngle: [],

  addCallouts: [],
  removeAllCallout: [],
  removePOICallout: [],

  addLocationCallout: [undefined, undefined, undefined, undefined, ''],
  removeLocationCallout: [],
  addMessageCallout: [],
  removeMessageCallout: [],
  removeUserCallout: [],
  addUserTrack: [],
  hideUserTrack: [],
  showUserTrack: [],
  clearUserTrack: [],
  getUserAddGeometry: [],
  getUserEditGeometry: [],
  isUserGeometryExist: [],
  isUserGeometryLike: [],
  noteAddedGeometry: [],
  addUserGeometry: [],
  updateUserGeometry: [],
  removeUserGeometry: [],

  suggestionFeedback: [],
})

const own = guard('OMap', {
  /** Brings a found place to the middle of the map, with its callout. */
  setCenterCallout: (place: SearchResult) => native('OMap').toLocationPoint(place),
  getPQBNameOfLabel: (path: string) => native('OMap').getZOVNameOfLabel(path),
})

/** The user's own marks, and what members of a cowork and searches put on the map. */
export const tagging = { ...forwarded, ...own }
