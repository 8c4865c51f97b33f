/*
 * Fills a picture with sea, then paints land, shores, borders and the names of countries and
 * cities over it. `paintWorld` fetches the shapes and names through a cache that all pictures
 * share, then works out a camera for each copy of the world in view. For each of these, `windowOf`
 * finds the longitudes and latitudes in sight, which decide what is cut, skipped or projected.
 * Files and windows are in degrees, and positions turn into the map's system only just before they
 * are drawn.
 */
import { isGeographic, sameSystem, transformer, webMercator, wgs84 } from '../../geometry/crs'
import type { CoordinateSystem, Position } from '../../geometry/types'
import { trace } from '../../symbols/drawLine'
import { cornerOf, drawText, measureText } from '../../symbols/drawText'
import { type Context, perMillimetre } from '../../symbols/paths'
import { boundsOf, type Camera, toScreen } from '../camera'
import type { Picture } from '../paint/picture'
import { Room, turnedBox } from '../paint/Room'
import { type Element, toned } from '../paint/tone'
import { project } from '../paint/VectorPainting'
import { cutRing } from './cutRing'
import { readWorld, type WorldLine, type WorldNames, type WorldShapes } from './worldFile'

const colors = {
  sea: '#CBDFEA',
  land: '#F4F2EB',
  shore: '#8FB0C2',
  border: '#B08DA6',
  country: '#7B6A78',
  city: '#353D45',
}
const elements: Record<keyof typeof colors, Element> = {
  sea: 'fill',
  land: 'fill',
  shore: 'line',
  border: 'line',
  country: 'mark',
  city: 'mark',
}
type Ink = (part: keyof typeof colors) => string

/** Metres of one layout unit from which on the coarse shapes do. */
const farAway = 9000

const files = new Map<string, Promise<unknown>>()

/**
 * Keeps the promise, not the result, so calls that come while a file is still loading share one
 * fetch. The address alone is the key: `read` of a later call is not used while an entry stands.
 */
function once<T>(address: string, read: (answer: Response) => Promise<T>): Promise<T> {
  let file = files.get(address) as Promise<T> | undefined
  if (!file) {
    file = fetch(address).then((answer) => {
      if (!answer.ok) throw new Error(`${address} can't be read: ${answer.status}`)
      return read(answer)
    })
    files.set(address, file)
    // A later picture tries again.
    file.catch(() => files.delete(address))
  }
  return file
}

/** Draws land, borders and names of the world, as packaged, over the whole picture. */
export async function paintWorld(
  context: Context,
  picture: Omit<Picture, 'layers'>,
  folder: string,
  language: string,
): Promise<void> {
  const { camera, crs, look } = picture
  const back = transformer(crs, wgs84) ?? same
  const metres = metresOfPixel(camera, back)
  const shapes = await once(
    `${folder}/${metres > farAway ? 'coarse' : 'fine'}.bin`,
    async (answer): Promise<WorldShapes> => readWorld(new Uint8Array(await answer.arrayBuffer())),
  )
  // Both files are awaited before the first stroke, so a failed fetch rejects and leaves the
  // context as it was.
  const names = await once(`${folder}/names.json`, (answer): Promise<WorldNames> => answer.json())
  const ink: Ink = (part) => toned(colors[part], elements[part], { mode: look.tone.mode, fixed: {} })!

  context.fillStyle = ink('sea')
  context.fillRect(0, 0, camera.width, camera.height)
  for (const copy of copiesOf(camera, crs)) drawCopy(context, { ...picture, camera: copy }, shapes, ink)
  // A second loop, since the land of one copy could otherwise be painted over names of another.
  for (const copy of copiesOf(camera, crs))
    writeNames(context, { ...picture, camera: copy }, names, language, metres, ink)
}

const same = (position: Position) => position

/** Maps that go round the world show it again on both sides; here it is the camera that steps aside. */
function copiesOf(camera: Camera, crs: CoordinateSystem): Camera[] {
  const half = isGeographic(crs) ? 180 : sameSystem(crs, webMercator) ? 20037508.342789244 : 0
  if (!half) return [camera]
  const { left, right } = boundsOf(camera)
  // A shift stays if the moved view still meets the world. In degrees, a view from 170 to 200
  // keeps 0 and 360: the second camera sees -190 to -160, which holds what lies beyond the date
  // line.
  return [-2, -1, 0, 1, 2]
    .map((turn) => 2 * half * turn)
    .filter((shift) => left - shift < half && right - shift > -half)
    .map((shift) => ({ ...camera, center: [camera.center[0] - shift, camera.center[1]] }))
}

function drawCopy(
  context: Context,
  { camera, crs }: Omit<Picture, 'layers'>,
  shapes: WorldShapes,
  ink: Ink,
): void {
  const window = windowOf(camera, crs)
  const forth = transformer(wgs84, crs) ?? same
  const onScreen = (points: ArrayLike<number>) => project(camera, moved(points, forth))
  context.beginPath()
  for (const ring of seen(shapes.land, window)) {
    // Cut while still in degrees, which also keeps points near the poles, where Mercator runs to
    // infinity, out of the projection.
    const points = onScreen(cutRing(ring.points, window))
    trace(context, { points, start: 0, end: points.length / 2 })
    context.closePath()
  }
  context.fillStyle = ink('land')
  // All rings are in one path, so even-odd leaves inner seas open whichever way their points run.
  context.fill('evenodd')
  context.strokeStyle = ink('shore')
  context.lineWidth = 0.8
  context.lineJoin = 'round'
  context.stroke()

  context.beginPath()
  // Borders are chosen by box but not cut: `cutRing` treats its points as closed and would add
  // edges that no border has.
  for (const line of seen(shapes.borders, window)) {
    const points = onScreen(line.points)
    trace(context, { points, start: 0, end: points.length / 2 })
  }
  context.strokeStyle = ink('border')
  context.lineWidth = 1
  context.stroke()
}

function writeNames(
  context: Context,
  { camera, crs, look }: Omit<Picture, 'layers'>,
  names: WorldNames,
  language: string,
  metres: number,
  ink: Ink,
): void {
  const [left, bottom, right, top] = windowOf(camera, crs)
  const forth = transformer(wgs84, crs) ?? same
  const room = new Room(camera)
  const turn = look.fixedTexts ? 0 : camera.rotation
  const write = (words: string, place: Position, part: 'country' | 'city', pixels: number) => {
    if (place[0] < left || place[0] > right || place[1] < bottom || place[1] > top) return
    const { x, y } = toScreen(camera, forth(place))
    const dot = part === 'city'
    const style = { ...letters, color: ink(part), size: pixels / perMillimetre, bold: !dot }
    const box = measureText(context, words, style)
    const anchor = dot ? 'above' : 'middle'
    // Whoever comes first keeps the room, so the order of calls is the order of importance:
    // countries, then cities as the file lists them. The 5 more in height make up for the dot
    // below a city's name.
    if (
      !room.take(turnedBox(x, y, cornerOf(box, style, anchor), box.width, box.height + (dot ? 5 : 0), turn))
    )
      return
    drawText(context, words, style, x, dot ? y - 3 : y, turn, anchor)
    if (!dot) return
    context.fillStyle = style.color
    context.beginPath()
    context.arc(x, y, 2.2, 0, 2 * Math.PI)
    context.fill()
  }
  const regions = namesOfRegions(language)
  for (const [code, name, x, y, size] of names.countries) {
    // The root of the square degrees is taken as the country's width. 100 of them are 10 degrees
    // or 1,110,000 m; at 10,000 m a unit that is 111 units, and the name gets a size of about
    // 11.8.
    const across = (Math.sqrt(size) * 111_000) / metres
    if (across > 45 && across < 3000)
      write((code && regions?.of(code)) || name, [x, y], 'country', Math.min(17, 9 + across / 40))
  }
  const own = language.startsWith('zh') ? names.chinese : {}
  for (const [name, x, y, people, capital] of names.cities)
    if (people * (capital ? 4 : 1) > metres * 0.5)
      write(own[name] ?? name, [x, y], 'city', people > 3000 ? 13 : 11.5)
}

const letters = {
  font: 'sans-serif',
  angle: 0,
  italic: false,
  underline: false,
  strikeout: false,
  shadow: false,
  outline: true,
}

function namesOfRegions(language: string): Intl.DisplayNames | null {
  try {
    // Throws on a malformed language tag; countries then keep the names from the file.
    return new Intl.DisplayNames([language], { type: 'region' })
  } catch {
    return null
  }
}

function* seen(lines: WorldLine[], [left, bottom, right, top]: WorldLine['box']): Iterable<WorldLine> {
  for (const line of lines) {
    const [west, south, east, north] = line.box
    if (west <= right && east >= left && south <= top && north >= bottom) yield line
  }
}

function moved(points: ArrayLike<number>, forth: (position: Position) => Position): Float64Array {
  // A new array, because the points may belong to the cached shapes, which later pictures use
  // again.
  const result = new Float64Array(points.length)
  for (let n = 0; n < points.length; n += 2) {
    const [x, y] = forth([points[n], points[n + 1]])
    result[n] = x
    result[n + 1] = y
  }
  return result
}

/** Longitudes and latitudes that are in the picture, no nearer to a pole than maps can show. */
function windowOf(camera: Camera, crs: CoordinateSystem): WorldLine['box'] {
  const back = transformer(crs, wgs84) ?? same
  const { left, bottom, right, top } = boundsOf(camera)
  const edge = isGeographic(crs) ? 180 : sameSystem(crs, webMercator) ? 20037508 : Number.POSITIVE_INFINITY
  const [west, east] = [Math.max(left, -edge), Math.min(right, edge)]
  const window: WorldLine['box'] = [180, 89, -180, -89]
  // Samples a grid of 7 by 7, since in a projected or turned view the outermost longitude or
  // latitude need not lie at a corner.
  for (let row = 0; row <= 6; row++)
    for (let column = 0; column <= 6; column++) {
      const [x, y] = back([west + ((east - west) * column) / 6, bottom + ((top - bottom) * row) / 6])
      // One place that can't be turned back into degrees makes the window the whole world: too
      // much is drawn rather than too little.
      if (!Number.isFinite(x + y)) return [-180, -85.06, 180, 85.06]
      window[0] = Math.min(window[0], x)
      window[1] = Math.min(window[1], y)
      window[2] = Math.max(window[2], x)
      window[3] = Math.max(window[3], y)
    }
  // A tenth more on each side catches what lies between samples and moves cut edges, which are
  // stroked as shore, out of sight.
  const [padX, padY] = [(window[2] - window[0]) * 0.1, (window[3] - window[1]) * 0.1]
  return [
    Math.max(-180, window[0] - padX),
    Math.max(-85.06, window[1] - padY),
    Math.min(180, window[2] + padX),
    Math.min(85.06, window[3] + padY),
  ]
}

function metresOfPixel(camera: Camera, back: (position: Position) => Position): number {
  const [x, y] = camera.center
  const [, south] = back([x, y])
  const [, north] = back([x, y + camera.resolution])
  const metres = Math.abs(north - south) * 111_200
  // Where the centre has no usable latitude, the large value stands for a far view: coarse shapes
  // and few names.
  return Number.isFinite(metres) && metres > 0 ? metres : 1e5
}
