/*
 * Draws a small canvas for a place: a pin or a dot, a text above it, or both. The sizes of marker
 * and text are worked out first, since they decide how large the canvas is and where the place
 * lies in it.
 */
import type { TextStyle } from '../document/style'
import { drawMarker } from '../symbols/drawMarker'
import { drawText, measureText } from '../symbols/drawText'
import type { MarkerSymbol } from '../symbols/types'
import type { Drawing } from './Drawing'

const pin: MarkerSymbol = {
  ...{ id: 0, name: '', box: 24, anchor: [12, 23] },
  paths: [
    {
      d: 'M12 23C7 16.5 4 13 4 9a8 8 0 0 1 16 0c0 4-3 7.500-8 14z',
      ...{ fill: 'color', stroke: '#FFFFFF', width: 1.5 },
    },
    { d: 'M12 6a3 3 0 1 1 0 6a3 3 0 1 1 0-6z', fill: '#FFFFFF' },
  ],
}
const dot: MarkerSymbol = {
  ...{ id: 0, name: '', box: 12 },
  paths: [
    {
      d: 'M6 1.500a4.500 4.500 0 1 1 0 9a4.500 4.500 0 1 1 0-9z',
      fill: 'color',
      stroke: '#FFFFFF',
      width: 2,
    },
  ],
}

const letters: TextStyle = {
  ...{ font: 'sans-serif', size: 4, color: '#14202A', angle: 0 },
  ...{ bold: true, italic: false, underline: false, strikeout: false, shadow: false, outline: true },
}

/** Millimetres. */
const sizes: Partial<Record<Drawing['kind'], number>> = { point: 8, text: 0 }
/**
 * The dot is in millimetres, the edge in pixels of the canvas.
 */
const [dotSize, edge] = [3.2, 4]

/**
 * A marker with its text above it, written by the browser: it joins and orders the letters of every script. `below` is
 * how far the picture reaches under its place.
 */
export function mark(
  kind: Drawing['kind'],
  text: string,
  color: string,
): { image: HTMLCanvasElement; below: number } {
  const image = document.createElement('canvas')
  const context = image.getContext('2d')!
  const symbol = kind === 'point' ? pin : dot
  // A text has size 0, which ?? keeps, so it gets no marker; kinds that aren't listed get the dot.
  const size = sizes[kind] ?? dotSize
  const long = (size * 96) / 25.4
  const box = text ? measureText(context, text, letters) : { width: 0, height: 0 }
  const below = kind === 'point' ? edge : long / 2 + edge
  // A new width or height empties a canvas, so nothing may be drawn before both are set. A pin of
  // 8 mm is 30.2 pixels long, which makes 39 wide with its edges.
  image.width = Math.ceil(Math.max(box.width, long) + 2 * edge)
  const above = kind === 'point' ? long : long / 2
  image.height = Math.ceil(box.height + above + below + edge)
  const [x, y] = [image.width / 2, image.height - below]
  if (size) drawMarker(context, symbol, { symbol: 0, size, color, angle: 0, opacity: 1 }, x, y)
  if (text) drawText(context, text, letters, x, y - above - 1, 0, 'above')
  return { image, below }
}
