import { metresPerDegree } from '../roads/metresPerDegree'

interface Place {
  lon: number
  lat: number
}

/** Metres east and south of a place, and back: exact to millimetres as far as one sees. */
export function metresAround({ lon, lat }: Place) {
  const [east, north] = metresPerDegree(lat)
  return {
    from: (place: Place) => ({ x: (place.lon - lon) * east, z: (lat - place.lat) * north }),
    to: ({ x, z }: { x: number; z: number }): Place => ({ lon: lon + x / east, lat: lat - z / north }),
  }
}
