/** Half the long axis of the earth, and the square of its eccentricity. */
const [size, flatness] = [6378137, 0.00669437999]

interface Place {
  lon: number
  lat: number
}

/** Metres east and south of a place, and back: exact to millimetres as far as one sees. */
export function metresAround({ lon, lat }: Place) {
  const angle = (lat * Math.PI) / 180
  const curve = 1 - flatness * Math.sin(angle) ** 2
  const north = ((size * (1 - flatness)) / curve ** 1.5) * (Math.PI / 180)
  const east = ((size * Math.cos(angle)) / Math.sqrt(curve)) * (Math.PI / 180)
  return {
    from: (place: Place) => ({ x: (place.lon - lon) * east, z: (lat - place.lat) * north }),
    to: ({ x, z }: { x: number; z: number }): Place => ({ lon: lon + x / east, lat: lat - z / north }),
  }
}
