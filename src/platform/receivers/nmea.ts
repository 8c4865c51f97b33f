import type { Fix } from '../position'

/** What one sentence of a receiver adds to the position. A receiver without a signal sends no position. */
export type Reading = Partial<Omit<Fix, 'time'>>

/** Metres of standard deviation at a good sky, by the way in which the position was found. */
const deviations: Record<string, number> = { 1: 3, 2: 0.8, 3: 3, 4: 0.01, 5: 0.3, 9: 0.8 }
/** From standard deviations to the radius that holds 95 % of all positions. */
const to95 = Math.sqrt(3)
const knot = 1852 / 3600

/**
 * Reads a sentence of a positioning receiver (NMEA 0183), whatever satellites it uses. Nothing for other kinds,
 * and for one that arrived damaged.
 */
export function readSentence(sentence: string): Reading | undefined {
  const [, body, sum] = /^\$([^*]+)\*([0-9a-f]{2})\s*$/i.exec(sentence) ?? []
  if (!body || checksum(body) !== Number.parseInt(sum!, 16)) return undefined
  const [kind, ...fields] = body.split(',') as [string, ...string[]]
  return readers[kind.slice(2)]?.(fields)
}

const readers: Record<string, (fields: string[]) => Reading | undefined> = {
  GGA([, latitude, north, longitude, east, quality, , dilution, altitude, , separation]) {
    const deviation = deviations[quality!]
    if (!deviation || !latitude || !longitude) return undefined
    return {
      latitude: degrees(latitude) * (north === 'S' ? -1 : 1),
      longitude: degrees(longitude) * (east === 'W' ? -1 : 1),
      altitude: altitude ? Number(altitude) + Number(separation) : undefined,
      accuracy: to95 * deviation * (Number(dilution) || 1),
    }
  },
  RMC: ([, , , , , , speed, heading]) => ({
    speed: speed ? Number(speed) * knot : undefined,
    heading: heading ? Number(heading) : undefined,
  }),
  GST([, , , , , latitude, longitude]) {
    return latitude && longitude ? { accuracy: to95 * Math.hypot(+latitude, +longitude) } : undefined
  },
}

/** "11623.5" is 116 degrees and 23.5 minutes. */
function degrees(text: string): number {
  const whole = Math.trunc(Number(text) / 100)
  return whole + (Number(text) - whole * 100) / 60
}

function checksum(body: string): number {
  return [...body].reduce((sum, letter) => sum ^ letter.charCodeAt(0), 0)
}
