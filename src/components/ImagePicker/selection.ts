import type { AlbumItem } from './albums'

/** What a tap on an item makes of the selection; nothing when as many are chosen as may be. */
export function withTapped(
  selected: readonly AlbumItem[],
  item: AlbumItem,
  maxSize: number,
): readonly AlbumItem[] | undefined {
  const isChosen = selected.some(({ uri }) => uri === item.uri)
  if (isChosen) return selected.filter(({ uri }) => uri !== item.uri)
  if (selected.length < maxSize) return [...selected, item]
  return maxSize === 1 ? [item] : undefined
}

/** A length as minutes and seconds: 01:00. */
export function shownDuration(seconds: number): string {
  const whole = Math.round(seconds)
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

/** Photos side by side: as many as asked for in an upright window, else so that three rows are in sight. */
export const columnsIn = ({ width, height }: { width: number; height: number }, upright: number) =>
  width < height ? upright : Math.max(1, Math.floor(width / (height / 3)))
