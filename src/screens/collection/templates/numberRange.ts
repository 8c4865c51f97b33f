const isNumber = (value: string) => !Number.isNaN(Number(value))

/**
 * The number that a field hands on. A value at a bound or beyond it becomes the bound after "[", and what the field
 * began with after "(". An empty text stays empty. For example "[0, 100)" or "[, 10]".
 */
export function withinRange(value: string, range: string, initial: string): string {
  const [low = '', high = ''] = range
    .replace(/[[\]()]/g, '')
    .split(',')
    .map((bound) => bound.trim())
  let number = value
  if (low || high) {
    if (!isNumber(number)) number = low || high
    if (number.trim() === '') return number
    if (low && Number(number) <= Number(low)) number = range.includes('[') ? low : initial
    else if (high && Number(number) >= Number(high)) number = range.includes(']') ? high : initial
  }
  return isNumber(number) ? number : ''
}
