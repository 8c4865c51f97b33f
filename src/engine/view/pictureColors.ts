import type { Color, Style } from '../document/style'
import type { MapDocument, MapLayer } from '../document/types'
import { lightness, parse } from './paint/tone'

/** The colours that a picture is made of, from the lightest to the darkest. */
export async function colorsOf(picture: Blob): Promise<string[]> {
  const bitmap = await createImageBitmap(picture)
  const canvas = new OffscreenCanvas(64, 64)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(bitmap, 0, 0, 64, 64)
  bitmap.close()
  return palette(context.getImageData(0, 0, 64, 64).data, 8)
}

/** Splits the pixels again and again where their colours differ most, and takes the middle of each part. */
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
    if (spreads[next].spread === 0) break
    const [part] = parts.splice(next, 1)
    part.sort((a, b) => a[spreads[next].channel] - b[spreads[next].channel])
    parts.push(part.slice(0, part.length / 2), part.slice(part.length / 2))
  }
  const middles = parts.map((part) =>
    [0, 1, 2].map((channel) => part.reduce((sum, color) => sum + color[channel], 0) / part.length),
  )
  return middles
    .map((color) =>
      `#${color.map((part) => Math.round(part).toString(16).padStart(2, '0')).join('')}`.toUpperCase(),
    )
    .sort((a, b) => lightness(parse(b)) - lightness(parse(a)))
}

function widest(part: number[][]): { channel: number; spread: number } {
  const spreads = [0, 1, 2].map((channel) => {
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
  const [ground, ...rest] = colors
  if (!rest.length) return { ...document, settings: { ...document.settings, background: ground } }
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
