/** Upper floors from the top down, then basements from the top down: F3, F2, F1, B1, B2. */
export function floorOrder(one: { name: string }, other: { name: string }): number {
  const [kind, number] = [0, 1].map(
    (place) => (one.name.charCodeAt(place) || 0) - (other.name.charCodeAt(place) || 0),
  )
  if (kind) return -kind
  return one.name.startsWith('F') ? -number : number
}
