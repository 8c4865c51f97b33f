import { type WkbKind, wkbKind } from './wellKnown'

/** So many positions of a stored shape, one after another. */
export interface Run {
  /** Bytes from the beginning to the first number. */
  at: number
  count: number
  kind: WkbKind
  little: boolean
}

/** Visits all positions of the well-known binary that begins at `start`, also those of curves and collections. */
export function walkPositions(view: DataView, start: number, visit: (run: Run) => void): void {
  /** Answers where the next shape begins. */
  const walk = (at: number): number => {
    const little = view.getUint8(at) === 1
    const kind = wkbKind(view.getUint32(at + 1, little))
    let next = at + 5
    const run = (count: number) => {
      visit({ at: next, count, kind, little })
      next += count * kind.numbers * 8
      return next
    }
    const count = () => {
      next += 4
      return view.getUint32(next - 4, little)
    }
    const { code } = kind
    if (code === 1) return run(1)
    if (code === 2 || code === 8) return run(count())
    const hasRings = code === 3 || code === 17
    for (let parts = count(); parts > 0; parts--) next = hasRings ? run(count()) : walk(next)
    return next
  }
  walk(start)
}
