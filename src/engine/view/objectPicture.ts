import { serviceObjects } from './serviceObjects'

/** What is drawn of objects that a server sends, in layout units. */
const look = { line: '#1f5fbf', area: 'rgba(31, 95, 191, 0.2)', width: 2, radius: 5 }
/** So much of an object can reach into the next tile. */
export const objectReach = look.radius + look.width

/** A tile of a web map with the objects of a GeoJSON text. */
export function objectPicture(
  text: string,
  [left, , , top]: readonly number[],
  pixel: number,
  side: number,
): Promise<Blob> {
  const canvas = new OffscreenCanvas(side, side)
  const context = canvas.getContext('2d')!
  Object.assign(context, { strokeStyle: look.line, fillStyle: look.area, lineWidth: look.width })
  for (const { kind, rows } of serviceObjects(text)) {
    const path = new Path2D()
    for (const row of rows) {
      const places = row.map(([x, y]) => [(x - left!) / pixel, (top! - y) / pixel] as const)
      if (kind === 'point')
        for (const [x, y] of places) {
          path.moveTo(x + look.radius, y)
          path.arc(x, y, look.radius, 0, 2 * Math.PI)
        }
      else for (const [place, [x, y]] of places.entries()) place ? path.lineTo(x, y) : path.moveTo(x, y)
    }
    if (kind !== 'line') context.fill(path, 'evenodd')
    context.stroke(path)
  }
  return canvas.convertToBlob()
}
