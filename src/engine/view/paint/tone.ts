import { FixColorMode } from '../../codes/FixColorMode'
import type { Color, Style } from '../../document/style'
import type { ColorMode } from '../../document/types'

/** How the whole map's colours are changed. */
export interface Tone {
  mode: ColorMode
  /** Adjustments by fixed-colour code, −100 to 100. */
  fixed: Readonly<Record<number, number>>
}

export type Element = 'line' | 'fill' | 'border' | 'mark'

const codes: Record<Element, [brightness: number, hue: number, saturation: number]> = {
  line: [FixColorMode.FCM_LB, FixColorMode.FCM_LH, FixColorMode.FCM_LS],
  fill: [FixColorMode.FCM_FB, FixColorMode.FCM_FH, FixColorMode.FCM_FS],
  border: [FixColorMode.FCM_BB, FixColorMode.FCM_BH, FixColorMode.FCM_BS],
  mark: [FixColorMode.FCM_TB, FixColorMode.FCM_TH, FixColorMode.FCM_TS],
}

export type Rgb = [red: number, green: number, blue: number]

/** A style's colour as the map shows it. */
export function toned(color: Color, element: Element, { mode, fixed }: Tone): Color {
  if (!color) return null
  const [brightness, hue, saturation] = codes[element].map((code) => fixed[code] ?? 0)
  if (!mode && !brightness && !hue && !saturation) return color
  const adjusted = adjust(parse(color), brightness, hue, saturation)
  return written(modes[mode](adjusted, element === 'fill'))
}

/** A background or another colour that belongs to no style. */
export function tonedGround(color: string, mode: ColorMode): string {
  return written(modes[mode](parse(color), true))
}

/** Style by style what is drawn with it; the border is that of regions. */
export interface Inks {
  marker: Style['marker']
  line: Style['line']
  border: Style['line']
  fill: Style['fill']
  text: Style['text']
}

export function inksOf({ marker, line, fill, text }: Style, tone: Tone): Inks {
  return {
    marker: { ...marker, color: toned(marker.color, 'mark', tone) },
    line: { ...line, color: toned(line.color, 'line', tone) },
    border: { ...line, color: toned(line.color, 'border', tone) },
    fill: { ...fill, color: toned(fill.color, 'fill', tone), back: toned(fill.back, 'fill', tone) },
    text: { ...text, color: toned(text.color, 'mark', tone) },
  }
}

const black: Rgb = [0, 0, 0]
const white: Rgb = [255, 255, 255]
const reversed = ([r, g, b]: Rgb): Rgb => [255 - r, 255 - g, 255 - b]

/**
 * In black and white, areas turn white unless they are dark, and what is drawn on them turns black unless it is
 * nearly white: so everything stays readable.
 */
const twoTone = (color: Rgb, area: boolean): Rgb => (lightness(color) > (area ? 0.35 : 0.85) ? white : black)

const modes: Record<ColorMode, (color: Rgb, area: boolean) => Rgb> = {
  0: (color) => color,
  1: twoTone,
  2: (color) => {
    const grey = lightness(color) * 255
    return [grey, grey, grey]
  },
  3: (color, area) => reversed(twoTone(color, area)),
  4: (color) => (isBlackOrWhite(color) ? reversed(color) : color),
}

/** 0 to 1, as eyes see it. */
export function lightness([r, g, b]: Rgb): number {
  return (0.299 * r + 0.587 * g + 0.114 * b) / 255
}

function isBlackOrWhite(color: Rgb): boolean {
  const [least, greatest] = [Math.min(...color), Math.max(...color)]
  return greatest - least < 24 && (greatest < 70 || least > 216)
}

export function parse(color: string): Rgb {
  const number = Number.parseInt(color.slice(1, 7), 16)
  return [(number >> 16) & 255, (number >> 8) & 255, number & 255]
}

export const written = (color: Rgb) =>
  `#${color.map((part) => Math.round(part).toString(16).padStart(2, '0')).join('')}`.toUpperCase()

/** Each −100 to 100: towards black or white, once round the colour circle, towards grey or full colour. */
function adjust(color: Rgb, brightness: number, hue: number, saturation: number): Rgb {
  const [r, g, b] = color.map((part) => part / 255)
  const most = Math.max(r, g, b)
  const least = Math.min(r, g, b)
  const chroma = most - least
  let light = (most + least) / 2
  let full = chroma === 0 ? 0 : chroma / (1 - Math.abs(2 * light - 1))
  const sector =
    chroma === 0
      ? 0
      : most === r
        ? (g - b) / chroma
        : most === g
          ? 2 + (b - r) / chroma
          : 4 + (r - g) / chroma
  const turned = (((sector * 60 + hue * 1.8) % 360) + 360) % 360
  full =
    saturation > 0 && chroma > 0
      ? full + ((1 - full) * saturation) / 100
      : full * (1 + Math.min(0, saturation) / 100)
  light = brightness > 0 ? light + ((1 - light) * brightness) / 100 : light * (1 + brightness / 100)
  const reach = full * Math.min(light, 1 - light)
  const part = (n: number) => {
    const k = (n + turned / 30) % 12
    return 255 * (light - reach * Math.max(-1, Math.min(k - 3, 9 - k, 1)))
  }
  return [part(0), part(8), part(4)]
}

/** Colours of classes, in place, as legends show them: from the top byte on alpha, blue, green and red; 0: none. */
export function toneClasses(cells: Uint32Array, mode: ColorMode): void {
  const known = new Map<number, number>([[0, 0]])
  for (let at = 0; at < cells.length; at++) {
    const cell = cells[at]
    let shown = known.get(cell)
    if (shown === undefined) {
      const [r, g, b] = modes[mode]([cell & 255, (cell >> 8) & 255, (cell >> 16) & 255], true).map(Math.round)
      shown = ((cell & 0xff000000) | (b << 16) | (g << 8) | r) >>> 0
      known.set(cell, shown)
    }
    cells[at] = shown
  }
}

/** Colours of a picture, in place: four numbers for each pixel. */
export function tonePixels(pixels: Uint8ClampedArray, mode: ColorMode): void {
  for (let at = 0; at < pixels.length; at += 4) {
    const level = lightness([pixels[at], pixels[at + 1], pixels[at + 2]]) * 255
    const plain = { 0: 0, 1: level > 127 ? 255 : 0, 2: level, 3: level > 127 ? 0 : 255, 4: 0 }[mode]
    const color =
      mode === 4 ? modes[4]([pixels[at], pixels[at + 1], pixels[at + 2]], true) : [plain, plain, plain]
    pixels.set(color, at)
  }
}
