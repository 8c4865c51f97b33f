/** A number to read: groups of three digits, and the fraction as it was given unless it is zero. */
export function formatNumberToString(value: number | string): string {
  const [whole = '', fraction = ''] = withoutExponent(value).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return /[1-9]/.test(fraction) ? `${grouped}.${fraction}` : grouped
}

/** Very small numbers write themselves with an exponent. */
function withoutExponent(value: number | string): string {
  const text = String(value)
  if (!/e/i.test(text)) return text
  return Math.abs(Number(text)) < 1e-12 ? '0' : Number(text).toFixed(12)
}

/** How many decimals a centimetre takes in metres, and in degrees. */
export const placeDigits = { metres: 2, degrees: 7 }

/** A coordinate to read. */
export const formatCoordinate = (value: number, digits = placeDigits.degrees) =>
  formatNumberToString(Number(value.toFixed(digits)))

export const formatStringToNumber = (text: string) => Number(text.replaceAll(',', ''))

/** What was typed, as the rows show it from then on. */
export const formatTyped = (text: string) => formatNumberToString(Number(text).toFixed(6))

export const isNumber = (text: string) => /^-?\d+(\.\d+)?$/.test(text)
/** Degrees of a turned map. Nobody means an angle by "1e2". */
export const isAngle = (text: string) =>
  /^[+-]?(\d+\.?\d*|\.\d+)$/.test(text) && Math.abs(Number(text)) <= 360
/** The N of a scale 1:N. */
export const isScale = (text: string) => /^\d+(\.\d+)?$/.test(text) && Number(text) > 0
