/*
 * Translates between a full style and the flat JSON text that callers use. `styledBy` reads each
 * key through a check of its type, and `given` drops what came out undefined before the rest is
 * spread over the old style. `styleText` goes the other way and writes the keys that `styledBy`
 * reads. Colours pass through `packed` and `unpacked`, which must agree on the order of the bytes.
 */
import type { Color, Style } from './style'

/**
 * A style as callers send it: JSON text of what they set, with packed colours, capitalised keys and opacity in
 * percent. Keys that are absent leave the given style as it is.
 */
export function styledBy(style: Style, text: string): Style {
  const record: unknown = JSON.parse(text)
  // `typeof null` is 'object', so the JSON text "null" needs its own test.
  if (typeof record !== 'object' || record === null) throw new Error('A style is a record of its properties')
  const has = record as Record<string, unknown>
  const number = (key: string) => finite(has[key])
  // A value of another type, even the text "true", counts as absent and leaves the style as it is.
  const flag = (key: string) => (typeof has[key] === 'boolean' ? (has[key] as boolean) : undefined)
  // Also colours the marker when there is no usable `PointColor`.
  const lineColor = unpacked(number('LineColor'))
  // Percent, held between 0 and 100 further down: 70 gives 0.7, 150 gives 1.
  const opaque = number('FillOpaqueRate')
  return {
    marker: {
      ...style.marker,
      ...given({
        symbol: number('MarkerStyle'),
        size: number('MarkerSize') ?? number('MarkerHeight'),
        angle: number('MarkerAngle'),
        color: unpacked(number('PointColor')) ?? lineColor,
      }),
    },
    line: {
      ...style.line,
      ...given({ symbol: number('LineStyle'), width: number('LineWidth'), color: lineColor }),
    },
    fill: {
      ...style.fill,
      ...given({
        symbol: number('FillStyle'),
        color: unpacked(number('FillForeColor')),
        opacity: opaque === undefined ? undefined : Math.min(Math.max(opaque / 100, 0), 1),
      }),
    },
    text: {
      ...style.text,
      ...given({
        font: typeof has.FontName === 'string' ? has.FontName : undefined,
        size: number('FontHeight'),
        color: unpacked(number('ForeColor')),
        angle: number('Rotation'),
        bold: flag('Bold'),
        italic: flag('Italic'),
        underline: flag('Underline'),
        strikeout: flag('Strikeout'),
        shadow: flag('Shadow'),
        outline: flag('Outline'),
        alignment: number('Alignment'),
      }),
    },
  }
}

function finite(value: unknown): number | undefined {
  // Numbers may come as text. A blank text stays a text and so ends as undefined, where `Number`
  // would have made it 0.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

/** A style as such a text, which gives any other style the same look. */
export function styleText({ marker, line, fill, text }: Style): string {
  return JSON.stringify({
    MarkerStyle: marker.symbol,
    MarkerSize: marker.size,
    MarkerAngle: marker.angle,
    PointColor: packed(marker.color),
    LineStyle: line.symbol,
    LineWidth: line.width,
    LineColor: packed(line.color),
    FillStyle: fill.symbol,
    FillForeColor: packed(fill.color),
    FillOpaqueRate: fill.opacity * 100,
    FontName: text.font,
    FontHeight: text.size,
    ForeColor: packed(text.color),
    Rotation: text.angle,
    Bold: text.bold,
    Italic: text.italic,
    Underline: text.underline,
    Strikeout: text.strikeout,
    Shadow: text.shadow,
    Outline: text.outline,
  })
}

/** As such texts have it; nothing for what isn't drawn. */
export function packed(color: Color): number | undefined {
  if (!color) return undefined
  // Positions 1, 3 and 5 skip the "#".
  const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16))
  // Bit operations give signed 32-bit numbers, so the full alpha byte makes the result negative:
  // "#4680DF" becomes -2129850.
  return (255 << 24) | (blue << 16) | (green << 8) | red
}

/** From the top byte on: alpha, blue, green, red. */
function unpacked(packed: number | undefined): Color | undefined {
  if (packed === undefined) return undefined
  // -2129850 has the bytes FF DF 80 46, so shifts 0, 8 and 16 give 46, 80 and DF: "#4680DF". The
  // top byte is ignored.
  const part = (shift: number) => ((packed >>> shift) & 255).toString(16).padStart(2, '0')
  return `#${part(0)}${part(8)}${part(16)}`.toUpperCase()
}

/**
 * Spreading a key that holds undefined would wipe out the old style's value, so such keys have to
 * go first.
 */
function given<T extends object>(properties: T): { [K in keyof T]?: Exclude<T[K], undefined> } {
  return Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== undefined)) as {
    [K in keyof T]?: Exclude<T[K], undefined>
  }
}
