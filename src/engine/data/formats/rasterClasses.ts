/** The classes of a classified picture, as the library's own descriptions of pictures have them. */
import type { RasterClass } from '../types'
import { escapeXml } from './escapeXml'

/** More colours than these are those of a photo or scanned map: its cells stand for nothing but how they look. */
const mostClasses = 64
const greatest = 255
/** Scanners leave plans in two of these. */
const drawing: RasterClass['color'][] = ['#000000', '#FFFFFF', null]

/** The bands that a palette takes: where some of its colours hide only a part of what lies below them, or nothing, one more. */
export function bandsOfPalette(description: string): 'gray' | 'rgb' | 'rgba' {
  if (/c4="(?!255")/.test(description)) return 'rgba'
  return /<Entry (?!c1="(\d+)" c2="\1" c3="\1")/.test(description) ? 'rgb' : 'gray'
}

/** Undefined for a picture whose colours are no classes. */
export function readClasses(description: string): RasterClass[] | undefined {
  const names = [...description.matchAll(/<Category(?:\/>|>([^<]*)<)/g)].map(([, name = '']) => plain(name))
  const classes = [...description.matchAll(/<Entry ([^>]*)\/>/g)].map(([, entry], value) => {
    const [red = 0, green = 0, blue = 0, alpha = greatest] = [1, 2, 3, 4].map((part) =>
      Number(new RegExp(`c${part}="(\\d+)"`).exec(entry!)?.[1]),
    )
    const parts = alpha === greatest ? [red, green, blue] : [red, green, blue, alpha]
    const digits = parts.map((part) => part.toString(16).padStart(2, '0')).join('')
    return { value, color: alpha === 0 ? null : `#${digits.toUpperCase()}`, name: names[value] ?? '' }
  })
  const isNamed = names.some(Boolean)
  const isDrawing = classes.length === 2 && classes.every(({ color }) => drawing.includes(color))
  if (isDrawing && !isNamed) return undefined
  const isFew = new Set(classes.map(({ color }) => color)).size <= mostClasses
  if (classes.length === 0 || classes.length > greatest + 1 || !(isNamed || isFew)) return undefined
  // A table has room for all values; those that nobody uses are black.
  return classes.filter(({ color, name }) => name || (color && color !== '#000000'))
}

/** Puts the classes into the description of a picture with one band, whose values become small whole numbers. */
export function withClasses(description: string, classes: RasterClass[]): string {
  const byValue = new Map(classes.map((each) => [each.value, each]))
  const all = Array.from({ length: greatest + 1 }, (_, value) => byValue.get(value))
  const entries = all.map((each) => {
    const color = each?.color === null ? '#00000000' : (each?.color ?? '#000000')
    const [red, green, blue, alpha] = [1, 3, 5, 7].map((at) =>
      Number.parseInt(color.slice(at, at + 2) || 'FF', 16),
    )
    return `<Entry c1="${red}" c2="${green}" c3="${blue}" c4="${alpha}"/>`
  })
  const names = all.map((each) => `<Category>${escapeXml(each?.name ?? '')}</Category>`)
  return description
    .replace(/dataType="\w+"/, 'dataType="Byte"')
    .replace(/<ColorInterp>\w*<\/ColorInterp>/, '')
    .replace(
      /(<VRTRasterBand[^>]*>(?:\s*<NoDataValue>[^<]*<\/NoDataValue>)?)/,
      `$1<ColorInterp>Palette</ColorInterp><ColorTable>${entries.join('')}</ColorTable>${
        classes.some(({ name }) => name) ? `<CategoryNames>${names.join('')}</CategoryNames>` : ''
      }`,
    )
}

const plain = (text: string) =>
  text.replace(/&(?:#(\d+)|(amp|lt|gt|quot|apos));/g, (_, code, name: string) =>
    code ? String.fromCodePoint(Number(code)) : { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }[name]!,
  )
