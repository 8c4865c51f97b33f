import { forward } from '../operations'

/** What is where, and the traffic on the roads. */
export const places = forward('OMap', { findPlaces: [], openTrafficMap: [], removeTrafficMap: [] })
