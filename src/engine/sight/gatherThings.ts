import type { Thing } from './followThings'

/** Several things of one class, in one frame. */
export interface Group extends Thing {
  count: number
}

/** Parts of the picture. */
interface Extent {
  across: number
  down: number
}

/** Joins things of one class that stand no further apart than the gap, in frames no larger than the size. */
export function gatherThings(things: readonly Thing[], gap: Extent, size: Extent): Group[] {
  const groups: Group[] = []
  for (const thing of things) {
    let next: Group = { ...thing, count: 1 }
    // A thing may bring two groups together.
    for (let near = nearTo(next); near; near = nearTo(next)) {
      groups.splice(groups.indexOf(near), 1)
      next = joined(near, next)
    }
    groups.push(next)
  }
  return groups

  function nearTo(one: Group): Group | undefined {
    return groups.find(
      (other) =>
        other.label === one.label &&
        Math.max(other.left, one.left) - Math.min(other.right, one.right) <= gap.across &&
        Math.max(other.top, one.top) - Math.min(other.bottom, one.bottom) <= gap.down &&
        Math.max(other.right, one.right) - Math.min(other.left, one.left) <= size.across &&
        Math.max(other.bottom, one.bottom) - Math.min(other.top, one.top) <= size.down,
    )
  }
}

const joined = (a: Group, b: Group): Group => ({
  ...{
    id: Math.min(a.id, b.id),
    label: a.label,
    score: Math.max(a.score, b.score),
    count: a.count + b.count,
  },
  ...{ left: Math.min(a.left, b.left), top: Math.min(a.top, b.top) },
  ...{ right: Math.max(a.right, b.right), bottom: Math.max(a.bottom, b.bottom) },
})
