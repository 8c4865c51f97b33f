/**
 * A list of what was used, with `entry` in front. One that was in the list changes places with the first; the others
 * stay where they are.
 */
export function recentFirst<Entry>(
  list: readonly Entry[],
  entry: Entry,
  isSame: (other: Entry) => boolean,
): Entry[] {
  const place = list.findIndex(isSame)
  return place < 0 ? [entry, ...list] : list.with(place, list[0]!).with(0, entry)
}
