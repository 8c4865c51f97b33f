import type { Position } from '../geometry/types'

export interface Gathered<Item> {
  item: Item
  /** Others that lie too near to it to be seen beside it. */
  behind: Item[]
}

/** Those that lie at least `gap` apart, the first ones before later ones, and behind each what gave way to it. */
export function thinned<Item extends { place: Position }>(
  items: readonly Item[],
  gap: number,
): Gathered<Item>[] {
  const kept: Gathered<Item>[] = []
  const cells = new Map<string, Gathered<Item>[]>()
  for (const item of items) {
    const [x, y] = item.place
    if (!Number.isFinite(x + y)) continue
    const [column, row] = [Math.floor(x / gap), Math.floor(y / gap)]
    const near = [-1, 0, 1].flatMap((right) =>
      [-1, 0, 1].flatMap((up) => cells.get(`${column + right} ${row + up}`) ?? []),
    )
    const before = near.find(({ item: { place } }) => Math.hypot(place[0] - x, place[1] - y) < gap)
    if (before) {
      before.behind.push(item)
      continue
    }
    const shown = { item, behind: [] }
    kept.push(shown)
    const cell = `${column} ${row}`
    cells.set(cell, [...(cells.get(cell) ?? []), shown])
  }
  return kept
}
