/** What is drawn of objects that a server sends, in layout units. */
const look = { line: '#1f5fbf', area: 'rgba(31, 95, 191, 0.2)', width: 2, radius: 5 }
/** So much of an object can reach into the next tile. */
export const objectReach = look.radius + look.width

type Place = readonly [number, number]
interface Geometry {
  type: string
  coordinates?: unknown
  geometries?: Geometry[]
}

/** A tile with the objects of a GeoJSON text, whose numbers are those of the tile's grid. */
export function objectPicture(
  text: string,
  [left, , , top]: readonly number[],
  pixel: number,
  side: number,
): Promise<Blob> {
  const canvas = new OffscreenCanvas(side, side)
  const context = canvas.getContext('2d')!
  Object.assign(context, { strokeStyle: look.line, fillStyle: look.area, lineWidth: look.width })
  const { features = [] } = JSON.parse(text) as { features?: { geometry: Geometry | null }[] }
  const draw = ({ type, coordinates, geometries = [] }: Geometry): void => {
    for (const each of geometries) draw(each)
    const path = new Path2D()
    const isPoint = type.endsWith('Point')
    for (const line of linesIn(coordinates)) {
      const places = line.map(([x, y]): Place => [(x - left!) / pixel, (top! - y) / pixel])
      if (isPoint)
        for (const [x, y] of places) {
          path.moveTo(x + look.radius, y)
          path.arc(x, y, look.radius, 0, 2 * Math.PI)
        }
      else for (const [place, [x, y]] of places.entries()) place ? path.lineTo(x, y) : path.moveTo(x, y)
    }
    if (!type.endsWith('LineString')) context.fill(path, 'evenodd')
    context.stroke(path)
  }
  for (const { geometry } of features) if (geometry) draw(geometry)
  return canvas.convertToBlob()
}

/** All rows of places, however deep they lie. */
function linesIn(value: unknown): Place[][] {
  if (!Array.isArray(value) || !value.length) return []
  if (typeof value[0] === 'number') return [[value as unknown as Place]]
  if (Array.isArray(value[0]) && typeof value[0][0] === 'number') return [value as Place[]]
  return value.flatMap(linesIn)
}
