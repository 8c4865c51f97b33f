import type { Position } from '../../../geometry/types'

/**
 * The positions of a text such as "9.1,50.2 9.3,50.4", read at once: a layer has millions. Undefined for a text that says
 * them in another way, or also something else.
 */
export function plainPositions(text: string): Position[] | undefined {
  try {
    const positions: Position[] = JSON.parse(`[[${text.replace(/\s+/g, '],[')}]]`)
    return positions.every(isPlace) ? positions : undefined
  } catch {
    return undefined
  }
}

const isPlace = (position: Position) =>
  (position.length === 2 || position.length === 3) && position.every(Number.isFinite)
