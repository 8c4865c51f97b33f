import { forward } from './operations'

/** Ways through a road network between places that are tapped on the map. */
export const OTransportationAnalyst = forward('OTransportationAnalyst', {
  load: [{}, {}],
  setStartPoint: [undefined, ''],
  setEndPoint: [undefined, ''],
  addNode: [undefined, ''],
  addBarrierNode: [undefined, ''],
  findPath: [{}, false],
  findTSPPath: [{}, false],
  undo: [],
  redo: [],
  clearRoutes: [],
  clear: [],
})
