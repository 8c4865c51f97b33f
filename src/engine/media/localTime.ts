/** By the clock of the device, as photos say it: "2027-01-31 17:05:09". */
export function localTime(date = new Date()): string {
  const shifted = new Date(date.getTime() - date.getTimezoneOffset() * 60_000)
  return shifted.toISOString().slice(0, 19).replace('T', ' ')
}
