import { forward } from './operations'

/** The small map that floats over another one. */
export const OMapSuspension = forward('OMapSuspension', {
  openMap: [],
  openMapByName: [undefined, {}],
  closeMap: [],
})
