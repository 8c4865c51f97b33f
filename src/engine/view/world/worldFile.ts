/** Land and borders of the whole world in a few hundred kilobytes; see `public/world`. */
export interface WorldShapes {
  /** Closed rings of land; inner seas are rings within. */
  land: WorldLine[]
  borders: WorldLine[]
}
export interface WorldLine {
  /** Longitude and latitude in turn, in degrees. */
  points: Float64Array
  box: [left: number, bottom: number, right: number, top: number]
}

/**
 * The file holds whole numbers of seven bits a byte, low bits first, the sign in the lowest one: how many steps a
 * degree has, then for land and for borders the number of lines, and for each its length and the steps from one
 * position to the next.
 */
export function readWorld(bytes: Uint8Array): WorldShapes {
  let at = 0
  const next = () => {
    let value = 0
    let factor = 1
    let byte: number
    do {
      byte = bytes[at++]
      value += (byte & 127) * factor
      factor *= 128
    } while (byte > 127)
    return value % 2 ? -(value + 1) / 2 : value / 2
  }
  const unit = next()
  const lines = () =>
    Array.from({ length: next() }, (): WorldLine => {
      const points = new Float64Array(2 * next())
      const box: WorldLine['box'] = [180, 90, -180, -90]
      let x = 0
      let y = 0
      for (let n = 0; n < points.length; n += 2) {
        x += next()
        y += next()
        points[n] = x / unit
        points[n + 1] = y / unit
        box[0] = Math.min(box[0], points[n])
        box[1] = Math.min(box[1], points[n + 1])
        box[2] = Math.max(box[2], points[n])
        box[3] = Math.max(box[3], points[n + 1])
      }
      return { points, box }
    })
  return { land: lines(), borders: lines() }
}

export interface WorldNames {
  /** Two-letter code, English name, place of the name, square degrees. */
  countries: [code: string, name: string, longitude: number, latitude: number, size: number][]
  /** Name, place, thousands of people, 1 for a capital; the most important first. */
  cities: [name: string, longitude: number, latitude: number, people: number, capital: number][]
  /** What cities are called in Chinese, by their other name. */
  chinese: Record<string, string>
}
