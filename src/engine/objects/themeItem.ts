import { defaultStyle } from '../document/defaultStyle'
import type { Style } from '../document/style'
import { styledBy } from '../document/styleRecord'
import type { SampleKind } from '../symbols/drawSample'
import { backdrop } from '../theme/themedLayer'
import type { ClassLook, ThemeClass } from '../theme/types'
import { merged } from '../view/paint/VectorPainting'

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
