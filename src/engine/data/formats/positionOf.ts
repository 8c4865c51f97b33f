import type { Position } from '../../geometry/types'

/**
 * A position from the texts of its numbers. Undefined where they say no place, as in the gaps of a track; a height that is no
 * number is none.
 */
export function positionOf(texts: readonly unknown[]): Position | undefined {
  const [x, y, height] = texts.map((text) => (String(text ?? '').trim() === '' ? Number.NaN : Number(text)))
  if (!Number.isFinite(x) || !Number.isFinite(y)) return undefined
  return Number.isFinite(height) ? [x!, y!, height!] : [x!, y!]
}
