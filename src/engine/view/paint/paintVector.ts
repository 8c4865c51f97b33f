/*
 * Projects all positions of a block once, sorts its objects by shape and draws them from those
 * shared points. Regions are filled first, then bordered; lines and markers follow. Fill patterns
 * and marker stamps are reused as long as the next object has the very same style object, which
 * holds for neighbours without a style of their own.
 */
import type { ViewBlock } from '../../data/types'
import type { ObjectStyle, Style } from '../../document/style'
import { drawLine, type Trail, trace } from '../../symbols/drawLine'
import { drawMarker, markerReach } from '../../symbols/drawMarker'
import { fillPattern } from '../../symbols/fillPattern'
import type { Context } from '../../symbols/paths'
import { findSymbol } from '../../symbols/symbolSet'
import type { Camera } from '../camera'
import type { Picture } from './picture'

/** Draws all objects of a block: regions, then lines, then points, so that none hides another kind. */
export function paintVector(
  context: Context,
  picture: Picture,
  block: ViewBlock,
  style: Style,
  hidden: ReadonlySet<number>,
): void {
  const points = project(picture.camera, block.coordinates)
  const styleOf = (i: number) => (block.styles?.[i] ? merged(style, block.styles[i]) : style)
  // Each list keeps the block's order, so later objects of a kind cover earlier ones.
  const order = [2, 1, 0].map((shape) => {
    const found: number[] = []
    for (let i = 0; i < block.ids.length; i++)
      if (block.shapes[i] === shape && !hidden.has(block.ids[i])) found.push(i)
    return found
  })
  const trailsOf = (i: number): Trail[] => {
    const trails: Trail[] = []
    // With objects 0, 2 and parts 0, 5, 9, object 0 has two trails: positions 0 to 4 and 5 to 8.
    for (let part = block.objects[i]; part < block.objects[i + 1]; part++)
      trails.push({ points, start: block.parts[part], end: block.parts[part + 1] })
    return trails
  }
  const [regions, lines, places] = order
  fillRegions(context, picture, regions, trailsOf, styleOf)
  // Borders wait until every region is filled; otherwise a neighbour's fill could cover half of a
  // shared border.
  for (const i of regions) drawBorder(context, trailsOf(i), styleOf(i))
  for (const i of lines) drawBorder(context, trailsOf(i), styleOf(i))
  stampMarkers(context, picture, block, points, places, styleOf)
}

function fillRegions(
  context: Context,
  picture: Picture,
  regions: number[],
  trailsOf: (i: number) => Trail[],
  styleOf: (i: number) => Style,
): void {
  let last: Style['fill'] | undefined
  let pattern: string | CanvasPattern | null = null
  const alpha = context.globalAlpha
  for (const i of regions) {
    const { fill } = styleOf(i)
    // Compared by identity, not by content: equal fills in different objects make the pattern
    // anew.
    if (fill !== last) {
      pattern = fillPattern(findSymbol('fill', fill.symbol), fill, picture.ratio)
      last = fill
      if (pattern) context.fillStyle = pattern
      // Multiplies the opacity already set on the context: 0.5 for the layer and 0.8 for the fill
      // give 0.4. It starts from the saved `alpha`, so fills don't add up.
      context.globalAlpha = alpha * fill.opacity
    }
    if (!pattern) continue
    // All parts go into one path, so that the even-odd rule leaves holes open.
    context.beginPath()
    for (const trail of trailsOf(i)) trace(context, trail)
    context.fill('evenodd')
  }
  // Without this, borders and markers would take on the last fill's opacity.
  context.globalAlpha = alpha
}

function drawBorder(context: Context, trails: Trail[], { line }: Style): void {
  drawLine(context, findSymbol('line', line.symbol), line, trails)
}

/** Draws each kind of marker once and stamps it wherever it stands. */
function stampMarkers(
  context: Context,
  picture: Picture,
  block: ViewBlock,
  points: Float32Array,
  places: number[],
  styleOf: (i: number) => Style,
): void {
  const { width, height } = picture.camera
  const { ratio } = picture
  let last: Style['marker'] | undefined
  let stamp: OffscreenCanvas | undefined
  let reach = 0
  for (const i of places) {
    const { marker } = styleOf(i)
    if (marker !== last || !stamp) {
      const symbol = findSymbol('marker', marker.symbol)
      // A reach of 5.2 becomes 7: rounded up, plus one unit of margin. At a ratio of 2 the stamp
      // is then 28 pixels wide.
      reach = Math.ceil(markerReach(symbol, marker)) + 1
      stamp = new OffscreenCanvas(2 * reach * ratio, 2 * reach * ratio)
      const drawing = stamp.getContext('2d')!
      drawing.scale(ratio, ratio)
      drawMarker(drawing, symbol, marker, reach, reach, picture.markerTurn)
      last = marker
    }
    for (let part = block.objects[i]; part < block.objects[i + 1]; part++)
      for (let n = block.parts[part]; n < block.parts[part + 1]; n++) {
        const x = points[2 * n]
        const y = points[2 * n + 1]
        // A marker whose place is just outside the picture can still show in it, so the limits are
        // wider by `reach`.
        if (x < -reach || y < -reach || x > width + reach || y > height + reach) continue
        // On whole canvas pixels a stamp stays as sharp as it was drawn.
        const left = Math.round((x - reach) * ratio) / ratio
        const top = Math.round((y - reach) * ratio) / ratio
        context.drawImage(stamp, left, top, 2 * reach, 2 * reach)
      }
  }
}

/** Map positions in layout units of the picture. */
export function project(camera: Camera, coordinates: Float64Array): Float32Array {
  const points = new Float32Array(coordinates.length)
  const cos = Math.cos(camera.rotation) / camera.resolution
  const sin = Math.sin(camera.rotation) / camera.resolution
  const [left, top] = camera.center
  const across = camera.width / 2
  const down = camera.height / 2
  for (let n = 0; n < coordinates.length; n += 2) {
    const x = coordinates[n] - left
    const y = coordinates[n + 1] - top
    points[n] = across + x * cos + y * sin
    // Map y grows upwards and canvas y downwards, hence the minus. Unrotated, at resolution 2 in a
    // 200 by 200 picture centred on 0, 0, position 20, 10 lands at 110, 95.
    points[n + 1] = down + x * sin - y * cos
  }
  return points
}

/**
 * Makes new objects for all four kinds, even those that `own` leaves alone, so an object with its
 * own style never shares a pattern or stamp with the one before.
 */
function merged(style: Style, own: ObjectStyle): Style {
  return {
    marker: { ...style.marker, ...own.marker },
    line: { ...style.line, ...own.line },
    fill: { ...style.fill, ...own.fill },
    text: { ...style.text, ...own.text },
  }
}
