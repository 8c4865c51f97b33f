/** How high a floor lies: "F2" 2, "B1" −1. One whose name doesn't tell counts as the ground. */
export function levelOf(floor: string): number {
  const [, kind, number] = /^([A-Z]*?)(\d+)/i.exec(floor) ?? []
  return Number(number ?? 0) * (kind?.toUpperCase().startsWith('B') ? -1 : 1)
}
