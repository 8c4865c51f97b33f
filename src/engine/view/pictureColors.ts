import type { Color, Style } from '../document/style'
import type { MapDocument, MapLayer } from '../document/types'
import { lightness, parse, type Rgb, written } from './paint/tone'

/** The colours that a picture is made of, from the lightest to the darkest. */
export async function colorsOf(picture: Blob): Promise<string[]> {
  const bitmap = await createImageBitmap(picture)
  const canvas = new OffscreenCanvas(64, 64)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(bitmap, 0, 0, 64, 64)
  bitmap.close()
  return palette(context.getImageData(0, 0, 64, 64).data, 8)
}

const channels = [0, 1, 2] as const

/** Colours whose channels differ by less look alike on a map. */
const alike = 24

/**
 * Splits the pixels again and again where their colours differ most, and takes the middle of each part. A picture of few
 * colours has no more than those.
 */
export function palette(pixels: ArrayLike<number>, count: number): string[] {
  const all: number[][] = []
  for (let at = 0; at < pixels.length; at += 4)
    if (pixels[at + 3] > 127) all.push([pixels[at], pixels[at + 1], pixels[at + 2]])
  if (!all.length) throw new Error('The picture is empty')
  const parts = [all]
  while (parts.length < count) {
    const spreads = parts.map((part) => widest(part))
    const next = spreads.reduce(
      (best, { spread }, place) => (spread > spreads[best].spread ? place : best),
      0,
    )
    const { channel, spread } = spreads[next]
    if (spread < alike) break
    const [part] = parts.splice(next, 1)
    part.sort((a, b) => a[channel] - b[channel])
    // Equal colours stay together, or a large ground would count as several colours.
    const middle = part[Math.floor(part.length / 2)][channel]
    const bound = part[0][channel] < middle ? middle : middle + 1
    const cut = part.findIndex((color) => color[channel] >= bound)
    parts.push(part.slice(0, cut), part.slice(cut))
  }
  return parts
    .map(
      (part) =>
        channels.map((channel) => part.reduce((sum, color) => sum + color[channel], 0) / part.length) as Rgb,
    )
    .sort((a, b) => lightness(b) - lightness(a))
    .filter((color, place, all) => !all.slice(0, place).some((other) => areAlike(color, other)))
    .map(written)
}

const areAlike = (a: Rgb, b: Rgb) => channels.every((channel) => Math.abs(a[channel] - b[channel]) < alike)

function widest(part: number[][]): { channel: number; spread: number } {
  const spreads = channels.map((channel) => {
    const values = part.map((color) => color[channel])
    return values.reduce((a, b) => Math.max(a, b)) - values.reduce((a, b) => Math.min(a, b))
  })
  const spread = Math.max(...spreads)
  return { channel: spreads.indexOf(spread), spread }
}

/**
 * The map in other colours, the lightest first: that is the ground. Regions take the light ones, what is drawn as a
 * line or a marker the dark ones, so that it stays readable.
 */
export function recolored(document: MapDocument, colors: string[]): MapDocument {
  const [ground, ...rest] = shaded(colors)
  const light = rest.slice(0, Math.ceil(rest.length / 2))
  const dark = rest.slice(Math.floor(rest.length / 2)).toReversed()
  let place = 0
  const visit = (layer: MapLayer): MapLayer => {
    if (layer.kind === 'group') return { ...layer, layers: layer.layers.map(visit) }
    if (layer.kind !== 'vector') return layer
    const style = restyled(layer.style, light[place % light.length], dark[place % dark.length])
    place++
    return { ...layer, style }
  }
  return {
    ...document,
    layers: document.layers.map(visit),
    settings: { ...document.settings, background: ground },
  }
}

/** A ground and two colours each for regions and lines. */
const fewest = 5

/** How much lighter the ground must be than the darkest line. */
const contrast = 0.4

/** Joins white or black to colours that are equally light, and fills up a few with those that lie between them. */
function shaded(colors: readonly string[]): string[] {
  const all = colors.map(parse)
  const [most, least] = [lightness(all[0]), lightness(all.at(-1)!)]
  if (most - least < contrast) {
    if (most + least > 1) all.push([0, 0, 0])
    else all.unshift([255, 255, 255])
  }
  while (all.length < fewest) {
    const gaps = all.slice(1).map((color, place) => lightness(all[place]) - lightness(color))
    const widest = gaps.indexOf(Math.max(...gaps))
    const [from, to] = [all[widest], all[widest + 1]]
    all.splice(widest + 1, 0, channels.map((channel) => (from[channel] + to[channel]) / 2) as Rgb)
  }
  return all.map(written)
}

function restyled({ marker, line, fill, text }: Style, light: string, dark: string): Style {
  // What wasn't drawn stays invisible.
  const ink = (old: Color, color: string) => old && color
  return {
    marker: { ...marker, color: ink(marker.color, dark) },
    line: { ...line, color: ink(line.color, dark) },
    fill: { ...fill, color: ink(fill.color, light) },
    text: { ...text, color: ink(text.color, dark) },
  }
}
