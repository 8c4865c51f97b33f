/** Seconds as people read a clock: 75.5 is "1:15.5". */
export function timeText(seconds: number): string {
  const tenths = Math.round(10 * seconds)
  const rest = String(Math.floor(tenths / 10) % 60).padStart(2, '0')
  return `${Math.floor(tenths / 600)}:${rest}${tenths % 10 ? `.${tenths % 10}` : ''}`
}
