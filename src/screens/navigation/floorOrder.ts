/** Upper floors from the top down, then basements from the top down: F10, F2, F1, B1, B2. */
export function floorOrder({ name: one }: { name: string }, { name: other }: { name: string }): number {
  const kind = (one.charCodeAt(0) || 0) - (other.charCodeAt(0) || 0)
  if (kind) return -kind
  const number = one.localeCompare(other, 'en', { numeric: true })
  return one.startsWith('F') ? -number : number
}
