/** Made-up data for analyses, the same in every run, as GeoJSON in metres. */

/** From 0 to 1, by place. */
const dice = (...places: number[]) => {
  const mixed = Math.sin(places.reduce((sum, place, n) => sum + place * (127.1 + 184.6 * n), 0)) * 43758.5453
  return mixed - Math.floor(mixed)
}

const [left, bottom, side] = [500_000, 5_500_000, 100]

const collection = (features: { type: string; coordinates: unknown; values: object }[]) =>
  JSON.stringify({
    type: 'FeatureCollection',
    crs: { type: 'name', properties: { name: 'urn:ogc:def:crs:EPSG::32632' } },
    features: features.map(({ values, ...geometry }) => ({ type: 'Feature', properties: values, geometry })),
  })

/** Parcels side by side: neighbours share their crooked borders. */
export function parcels(across: number, shift = 0): string {
  const corner = (i: number, j: number) => [
    left + (i + shift + 0.3 * dice(i, j, shift)) * side,
    bottom + (j + shift + 0.3 * dice(j, i, shift + 1)) * side,
  ]
  /** Always from the lower corner on, whoever asks. */
  const border = (a: number[], b: number[]) => {
    const [[ax, ay], [bx, by]] = [a, b].map(([i, j]) => corner(i!, j!)) as [number[], number[]]
    return Array.from({ length: 9 }, (_, n) => [
      ax! + ((bx! - ax!) * n) / 9 + (n && 3 * dice(ax!, n)),
      ay! + ((by! - ay!) * n) / 9 + (n && 3 * dice(ay!, n)),
    ]).concat([[bx!, by!]])
  }
  const ring = (i: number, j: number) => [
    ...border([i, j], [i + 1, j]).slice(0, -1),
    ...border([i + 1, j], [i + 1, j + 1]).slice(0, -1),
    ...border([i, j + 1], [i + 1, j + 1])
      .reverse()
      .slice(0, -1),
    ...border([i, j], [i, j + 1]).reverse(),
  ]
  return collection(
    Array.from({ length: across * across }, (_, n) => ({
      type: 'Polygon',
      coordinates: [ring(n % across, Math.floor(n / across))],
      values: { name: `Parcel ${n}` },
    })),
  )
}

/** Pipes of twenty corners that cross each other. */
export function pipes(count: number): string {
  const reach = Math.sqrt(count) * side
  return collection(
    Array.from({ length: count }, (_, n) => {
      const [x, y, way] = [left + dice(n, 1) * reach, bottom + dice(n, 2) * reach, dice(n, 3) * 7]
      const coordinates = Array.from({ length: 20 }, (_, step) => [
        x + 15 * step * Math.cos(way) + 5 * dice(n, step),
        y + 15 * step * Math.sin(way) + 5 * dice(step, n),
      ])
      return { type: 'LineString', coordinates, values: { name: `Pipe ${n}` } }
    }),
  )
}

/** Wells on a square of ten kilometres, over ground that rises and falls. */
export function wells(count: number): string {
  return collection(
    Array.from({ length: count }, (_, n) => {
      const [x, y] = [dice(n, 1) * 10_000, dice(n, 2) * 10_000]
      const depth = 20 + 10 * Math.sin(x / 1500) + 5 * Math.cos(y / 900)
      return { type: 'Point', coordinates: [left + x, bottom + y], values: { depth } }
    }),
  )
}
