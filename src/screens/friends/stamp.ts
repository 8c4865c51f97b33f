const two = (part: number) => String(part).padStart(2, '0')

/** A moment of the device's own time, as "2027/01/31 08:05". */
export function stamp(time: number): string {
  const date = new Date(time)
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('/')
  return `${day} ${two(date.getHours())}:${two(date.getMinutes())}`
}
