/**
 * How warm each cell is from how many points lie on each: every point warms its surroundings up to `reach` cells away. Three
 * runs of means over a window look like a bell and take the same time for any reach.
 */
export function warmth(counts: Float32Array, width: number, height: number, reach: number): Float32Array {
  const [from, to] = [counts.slice(), new Float32Array(counts.length)]
  const half = halfWindow(reach)
  for (let turn = 0; turn < 3; turn++) {
    mean(from, to, width, height, 1, width, half)
    mean(to, from, height, width, width, 1, half)
  }
  return from
}

const halfWindow = (reach: number) => Math.max(1, Math.round(reach / 3))

/** How warm a single point is in its middle. */
export const warmthOfOne = (reach: number) => (0.75 / (2 * halfWindow(reach) + 1)) ** 2

/** Along each of `rows` lines of `length` numbers, which lie `step` apart. */
function mean(
  from: Float32Array,
  to: Float32Array,
  length: number,
  rows: number,
  step: number,
  row: number,
  half: number,
): void {
  const share = 1 / (2 * half + 1)
  for (let r = 0; r < rows; r++) {
    const start = r * row
    let sum = 0
    for (let i = 0; i < Math.min(half, length); i++) sum += from[start + i * step]
    for (let i = 0; i < length; i++) {
      if (i + half < length) sum += from[start + (i + half) * step]
      if (i > half) sum -= from[start + (i - half - 1) * step]
      to[start + i * step] = Math.max(0, sum * share)
    }
  }
}

/**
 * The colours from no heat to the greatest, as pixels lie in memory. The last colour takes `weight` of them; with little
 * `blur` each ends sharply where the next begins. Where it is coldest the map shows through.
 */
export function heatColors(
  colors: readonly (readonly [red: number, green: number, blue: number])[],
  { blur, weight }: { blur: number; weight: number },
): Uint32Array {
  const steps = 512
  return Uint32Array.from({ length: steps }, (_, step) => {
    const heat = step / (steps - 1)
    const place = Math.min(1, heat / Math.max(0.01, 1 - weight)) * (colors.length - 1)
    const before = Math.min(colors.length - 2, Math.floor(place))
    const share = Math.min(1, Math.max(0, (place - before - 0.5) / Math.max(0.01, blur) + 0.5))
    const [red, green, blue] = colors[before].map((part, n) => part + (colors[before + 1][n] - part) * share)
    const alpha = 220 * Math.min(1, Math.max(0, (heat - 0.02) / 0.16))
    return ((alpha << 24) | (blue << 16) | (green << 8) | red) >>> 0
  })
}
