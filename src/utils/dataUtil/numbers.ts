/** A number to read: groups of three digits, and a fraction of at most `digits` places. */
export function NumberWithThousandSep(value = 0, digits = 2, dropZeroFraction = true): string {
  const text = digits >= 0 && !Number.isInteger(value) ? value.toFixed(digits) : String(value)
  const [whole, fraction = ''] = text.split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  const isDropped = digits === 0 || fraction === '' || (dropZeroFraction && /^0+$/.test(fraction))
  return isDropped ? grouped : `${grouped}.${fraction}`
}

const FINEST_SECONDS = 6

/**
 * An angle in degrees, minutes and seconds. Seconds are rounded before the angle is split, so that they never
 * read 60. Without `secondDigits` they show as many decimals as they need.
 */
export function angleTransfer(degrees = 0, secondDigits = -1): string {
  const steps = 10 ** (secondDigits < 0 ? FINEST_SECONDS : secondDigits)
  const total = Math.round(Math.abs(degrees) * 3600 * steps)
  const sign = degrees < 0 && total > 0 ? '-' : ''
  const minutes = Math.floor(total / (60 * steps))
  const seconds = (total % (60 * steps)) / steps
  const shownSeconds = secondDigits < 0 ? seconds : seconds.toFixed(secondDigits)
  return `${sign}${Math.floor(minutes / 60)}°${minutes % 60}'${shownSeconds}"`
}

const DIGITS = '零一二三四五六七八九'
const UNITS = new Map([
  ['十', 10],
  ['百', 100],
  ['千', 1000],
])
const SECTIONS = new Map([
  ['万', 1e4],
  ['亿', 1e8],
])

/** The value of a number in Chinese numerals. Other characters are passed over. */
export function ChineseToNumber(text: string): number {
  let total = 0
  let section = 0
  let digit = 0
  for (const [index, character] of [...text].entries()) {
    const unit = UNITS.get(character)
    const sectionUnit = SECTIONS.get(character)
    if (DIGITS.includes(character)) {
      digit = DIGITS.indexOf(character)
    } else if (unit) {
      section += (index === 0 ? 1 : digit) * unit
      digit = 0
    } else if (sectionUnit) {
      // A larger unit after a smaller one multiplies all before it: 一万亿 is 10,000 times 亿.
      const before = total < sectionUnit ? total : 0
      total += (before + section + digit) * sectionUnit - before
      section = 0
      digit = 0
    }
  }
  return total + section + digit
}
