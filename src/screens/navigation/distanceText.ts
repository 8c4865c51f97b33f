import { words } from '@/language'

/** Metres as somebody wants to hear them who is on the way: the nearer, the finer. */
export function distanceText(metres: number): string {
  const { KILOMETERS, METERS } = words().Map_Main_Menu
  if (metres >= 995) return `${(metres / 1000).toFixed(1)}\u00A0${KILOMETERS}`
  const step = metres < 50 ? 5 : 10
  return `${Math.round(metres / step) * step}\u00A0${METERS}`
}
