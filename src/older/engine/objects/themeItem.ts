import { defaultStyle } from '@/engine/document/defaultStyle'
import type { Style } from '@/engine/document/style'
import { styledBy } from '@/engine/document/styleRecord'
import type { SampleKind } from '@/engine/symbols/drawSample'
import { backdrop } from '@/engine/theme/themedLayer'
import type { ClassLook, ThemeClass } from '@/engine/theme/types'
import { merged } from '@/engine/view/paint/VectorPainting'

/** One class of a theme, until the theme is shown on the map. */
export interface ThemeItem {
  visible: boolean
  /** "#RRGGBB" */
  color: string
  /** What it is called, where that isn't its value or its bounds. */
  name?: string
  /** What its objects have besides its colour, */
  look?: ClassLook
  /** and what they look like without it. */
  plain: Style
  value?: string | number
  start?: number
  end?: number
  /** Its end before it was rounded. */
  exact?: number
}

/** The classes between the least and the greatest value. */
export const ranges = (
  items: readonly ThemeClass[],
  plain: Style,
  breaks: readonly number[],
  [least, most]: readonly [number, number],
): ThemeItem[] =>
  items.map((item, place) => ({
    ...{ ...item, plain, end: breaks[place] ?? most },
    ...(place === 0 && { start: least }),
  }))

/** Multiples such as 3 · 0.1 have a tail. */
const rounded = (value: number, unit: number) => Number((Math.round(value / unit) * unit).toPrecision(15))

/** How finely ranges are divided: 1, 0.1, 0.01 and so on. */
export function finenessOf(breaks: readonly number[]): number {
  const units = [1, 0.1, 0.01, 1e-3, 1e-4, 1e-5, 1e-6, 1e-7]
  return units.find((unit) => breaks.every((value) => rounded(value, unit) === value)) ?? 1e-8
}

/** Ranges end at multiples of a number, unless one of them would be left without room. */
export function roundEnds(items: readonly ThemeItem[], unit: number): void {
  const inner = items.slice(0, -1)
  const exact = inner.map((item) => item.exact ?? item.end ?? Number.NaN)
  const round = exact.map((end) => rounded(end, unit))
  const marks = [items[0]?.start ?? -Infinity, ...round, items.at(-1)?.end ?? Infinity]
  const ends = marks.slice(1).every((mark, place) => mark > marks[place]!) ? round : exact
  for (const [place, item] of inner.entries()) Object.assign(item, { end: ends[place], exact: exact[place] })
}

/** What the objects of a new theme look like, but for the colours of its classes. */
export const plainOf = (type: number): Style => backdrop({ style: defaultStyle(0), type: type as never })

const inColor = ({ marker, line, fill, text }: Style, color: string): Style => ({
  marker: { ...marker, color },
  line: { ...line, color },
  fill: { ...fill, color },
  text,
})

export const styleOf = ({ plain, color, look = {} }: ThemeItem): Style => merged(inColor(plain, color), look)

/**
 * An item after it was given a style as text. Regions show its colour by their filling, others by what they are drawn with:
 * whatever had the colour before and isn't given another has the new one.
 */
export function restyled(item: ThemeItem, record: string): Pick<ThemeItem, 'color' | 'look'> {
  const { marker, line, fill, text } = styledBy(styleOf(item), record)
  const color = fill.color ?? item.color
  const follow = <Part extends { color: string | null }>(part: Part): Part =>
    part.color === item.color ? { ...part, color } : part
  const next = { marker: follow(marker), line: follow(line), fill, text }
  return { color, look: differing(inColor(item.plain, color), next) }
}

/** As a layer keeps it that is drawn like this: the colour of its objects is that of the class. */
export function classOf({ visible, color, name, look: own = {} }: ThemeItem, kind: SampleKind): ThemeClass {
  const { color: shown, ...rest } = own[kind] ?? {}
  const look = withoutEmpty({ ...own, [kind]: rest })
  return { visible, color: shown ?? color, ...(name && { name }), ...(look && { look }) }
}

function differing(plain: Style, next: Style): ClassLook | undefined {
  const own = <Part extends object>(before: Part, after: Part): Partial<Part> =>
    Object.fromEntries(
      Object.entries(after).filter(([name, value]) => before[name as keyof Part] !== value),
    ) as Partial<Part>
  return withoutEmpty({
    marker: own(plain.marker, next.marker),
    line: own(plain.line, next.line),
    fill: own(plain.fill, next.fill),
    text: own(plain.text, next.text),
  })
}

function withoutEmpty(look: ClassLook): ClassLook | undefined {
  const parts = Object.entries(look).filter(([, part]) => part && Object.keys(part).length > 0)
  return parts.length ? Object.fromEntries(parts) : undefined
}
