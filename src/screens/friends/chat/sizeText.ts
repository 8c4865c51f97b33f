/** The size of a file as people read it, from 1024 of a unit on in the next one. */
export function sizeText(bytes: number): string {
  const units = ['B', 'KB', 'MB']
  let unit = 0
  let size = bytes
  while (size > 1024 && unit < units.length - 1) {
    size /= 1024
    unit++
  }
  return `${size.toFixed(2)}${units[unit]}`
}
