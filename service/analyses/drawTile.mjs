import { encode } from 'fast-png'

/** @typedef {import('../sharedData/analyses/types').ResultMap} ResultMap */

const side = 256
/** Half the width of a web map, in metres. */
const edge = 20037508.342789244
/** What lies below the result shines through. */
const opacity = 190

/**
 * One picture of a map that an analysis has made.
 * @param {ResultMap} map
 * @param {number} level @param {number} column @param {number} row
 */
export function drawTile({ corners = [], middles = [], regions, colors, classes }, level, column, row) {
  const pixel = (2 * edge) / 2 ** level / side
  const [left, top] = [column * side - edge / pixel, edge / pixel - row * side]
  const pixels = new Uint32Array(side * side)
  const inks = colors.map(([r = 0, g = 0, b = 0]) => ((opacity << 24) | (b << 16) | (g << 8) | r) >>> 0)
  const shape = new Float64Array(corners.length)
  const reach = Math.max(0, ...corners) / pixel

  for (const [place, number] of classes.entries()) {
    const ink = inks[number]
    if (ink === undefined) continue
    if (regions) {
      fill(
        pixels,
        (regions[place] ?? []).map((ring) =>
          ring.map((at, n) => (n % 2 ? top - at / pixel : at / pixel - left)),
        ),
        ink,
      )
      continue
    }
    const x = /** @type {number} */ (middles[2 * place]) / pixel - left
    const y = top - /** @type {number} */ (middles[2 * place + 1]) / pixel
    if (x < -reach || y < -reach || x > side + reach || y > side + reach) continue
    // From afar, each cell is still a dot.
    if (x >= 0 && y >= 0 && x < side && y < side) pixels[Math.floor(y) * side + Math.floor(x)] = ink
    if (reach < 0.5) continue
    for (let n = 0; n < corners.length; n += 2) {
      shape[n] = x + /** @type {number} */ (corners[n]) / pixel
      shape[n + 1] = y - /** @type {number} */ (corners[n + 1]) / pixel
    }
    fill(pixels, [shape], ink)
  }
  const data = new Uint8Array(pixels.buffer)
  return encode({ width: side, height: side, data, channels: 4 })
}

/**
 * Pixels belong to the shape that covers their middle, so neighbours never overlap.
 * @param {Uint32Array} pixels
 * @param {ArrayLike<number>[]} rings x and y in turn; what lies in two of them is a hole
 * @param {number} ink
 */
function fill(pixels, rings, ink) {
  /** Where the edges cross each row. @type {Map<number, number[]>} */
  const crossings = new Map()
  for (const ring of rings)
    for (let n = 0; n < ring.length; n += 2) {
      const next = (n + 2) % ring.length
      const [ax, ay, bx, by] = /** @type {[number, number, number, number]} */ ([
        ring[n],
        ring[n + 1],
        ring[next],
        ring[next + 1],
      ])
      const last = Math.min(side, Math.ceil(Math.max(ay, by) - 0.5))
      for (let row = Math.max(0, Math.ceil(Math.min(ay, by) - 0.5)); row < last; row++) {
        const x = ax + ((row + 0.5 - ay) / (by - ay)) * (bx - ax)
        const found = crossings.get(row)
        if (found) found.push(x)
        else crossings.set(row, [x])
      }
    }
  for (const [row, found] of crossings) {
    found.sort((a, b) => a - b)
    for (let n = 0; n + 1 < found.length; n += 2) {
      const from = Math.max(0, Math.ceil(/** @type {number} */ (found[n]) - 0.5))
      const to = Math.min(side, Math.ceil(/** @type {number} */ (found[n + 1]) - 0.5))
      if (from < to) pixels.fill(ink, row * side + from, row * side + to)
    }
  }
}
