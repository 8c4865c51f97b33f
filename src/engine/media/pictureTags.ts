/** What a photo tells about itself. */
export interface PictureTags {
  /** Longitude and latitude, WGS 84. */
  place?: [number, number]
  /** When it was taken, by the clock of the place: "2027-01-31 17:05:09". */
  time?: string
}

/** The tags stand before the picture, in one segment of at most 64 KB; others may come first. */
export const tagsReach = 256 * 1024

const start = 0xffd8
const application1 = 0xffe1
const exifMark = 0x45786966

const tag = { exif: 0x8769, gps: 0x8825, changed: 0x0132, taken: 0x9003 }
const gps = { south: 1, latitude: 2, west: 3, longitude: 4 }

/** Reads the beginning of a JPEG file. What is damaged or missing says nothing. */
export function pictureTags(content: Uint8Array): PictureTags {
  try {
    const view = new DataView(content.buffer, content.byteOffset, content.byteLength)
    const at = tagsIn(view)
    return at === undefined
      ? {}
      : readTags(new DataView(view.buffer, view.byteOffset + at, view.byteLength - at))
  } catch (error) {
    if (error instanceof RangeError) return {}
    throw error
  }
}

function tagsIn(view: DataView): number | undefined {
  if (view.getUint16(0) !== start) return undefined
  for (let at = 2; view.getUint8(at) === 0xff; at += 2 + view.getUint16(at + 2))
    if (view.getUint16(at) === application1 && view.getUint32(at + 4) === exifMark) return at + 10
  return undefined
}

function readTags(view: DataView): PictureTags {
  const little = view.getUint16(0) === 0x4949
  /** Where the value of each tag stands. */
  const directory = (at: number) => {
    const values = new Map<number, number>()
    const count = view.getUint16(at, little)
    for (let entry = at + 2; entry < at + 2 + 12 * count; entry += 12)
      values.set(view.getUint16(entry, little), entry + 8)
    return values
  }
  const inner = (values: Map<number, number>, name: number) => {
    const at = values.get(name)
    return at === undefined ? new Map<number, number>() : directory(view.getUint32(at, little))
  }
  const text = (at: number | undefined, length: number) =>
    at === undefined
      ? ''
      : Array.from({ length }, (_, n) =>
          String.fromCharCode(view.getUint8(view.getUint32(at, little) + n)),
        ).join('')
  /** Degrees, minutes and seconds, each as a fraction. */
  const angle = (at: number | undefined) => {
    if (at === undefined) return Number.NaN
    const from = view.getUint32(at, little)
    const part = (n: number) => {
      const [above, below] = [0, 4].map((more) => view.getUint32(from + 8 * n + more, little))
      return above === 0 ? 0 : above! / below!
    }
    return part(0) + part(1) / 60 + part(2) / 3600
  }
  const letter = (at: number | undefined) => (at === undefined ? '' : String.fromCharCode(view.getUint8(at)))

  const main = directory(view.getUint32(4, little))
  const where = inner(main, tag.gps)
  const longitude = angle(where.get(gps.longitude)) * (letter(where.get(gps.west)) === 'W' ? -1 : 1)
  const latitude = angle(where.get(gps.latitude)) * (letter(where.get(gps.south)) === 'S' ? -1 : 1)
  // Cameras without a signal write zeros.
  const isPlaced =
    Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90 && (longitude !== 0 || latitude !== 0)
  const said = text(inner(main, tag.exif).get(tag.taken) ?? main.get(tag.changed), 19)
  const [, date, clock] = /^([12]\d{3}:\d\d:\d\d) (\d\d:\d\d:\d\d)$/.exec(said) ?? []
  return {
    ...(isPlaced && { place: [longitude, latitude] as [number, number] }),
    ...(date && { time: `${date.replaceAll(':', '-')} ${clock}` }),
  }
}
