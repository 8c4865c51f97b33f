/** A measured length or area as the map and the scene show it. */
export function measuredText(value: unknown, unit: string): string {
  const number = Number(value)
  return `${number > 0 ? number.toFixed(6) : 0}${unit}`
}
