/** The ticked datasets of one datasource, by their index in it. */
export interface TickedGroup {
  datasourceName: string
  data: number[]
}

/** Ticks or clears a dataset. Groups and datasets keep the order of their first tick, and an emptied group stays. */
export function withTick(
  groups: readonly TickedGroup[],
  datasourceName: string,
  index: number,
  isTicked: boolean,
): TickedGroup[] {
  const isKnown = groups.some((group) => group.datasourceName === datasourceName)
  if (!isKnown) return isTicked ? [...groups, { datasourceName, data: [index] }] : [...groups]
  return groups.map((group) => {
    if (group.datasourceName !== datasourceName) return group
    const others = group.data.filter((other) => other !== index)
    return { datasourceName, data: isTicked ? [...others, index] : others }
  })
}

export const isTicked = (groups: readonly TickedGroup[], datasourceName: string, index: number) =>
  groups.some((group) => group.datasourceName === datasourceName && group.data.includes(index))
