import { defaultStyle } from '../document/defaultStyle'
import type { Style } from '../document/style'
import { styledBy } from '../document/styleRecord'
import { frameSign } from '../symbols/signs'

export type Look = Pick<Style, 'marker' | 'line' | 'fill'>

/** The object that tools are working on. */
export const editedLook: Look = {
  marker: { symbol: 0, size: 5, color: '#1E6FFF', angle: 0, opacity: 0.6 },
  line: { symbol: 0, width: 0.7, color: '#1E6FFF', opacity: 1 },
  fill: { symbol: 0, color: '#1E6FFF', back: null, opacity: 0.12 },
}

/** What is being collected, unless a caller says otherwise. */
export const drawnLook: Look = {
  marker: { symbol: 0, size: 4, color: '#00A651', angle: 0, opacity: 1 },
  line: { symbol: 0, width: 0.8, color: '#00A651', opacity: 1 },
  fill: { symbol: 0, color: '#E53935', back: null, opacity: 0.25 },
}

/** Shapes that callers put on the map. */
export const placedLook: Look = {
  marker: { symbol: 0, size: 5, color: '#4680DF', angle: 0, opacity: 1 },
  line: { symbol: 0, width: 1, color: '#4680DF', opacity: 1 },
  fill: { symbol: 0, color: '#00FF00', back: null, opacity: 0.5 },
}

/** Selected objects, unless their layer says otherwise. A disc would hide a point, and look like the device's position. */
export const selectedLook: Look = {
  ...placedLook,
  marker: { ...placedLook.marker, symbol: frameSign },
}

/** A look with what a style record says, in the form in which callers send it. */
export function lookBy(look: Look, record: string): Look {
  if (!record) return look
  const { marker, line, fill } = styledBy({ ...defaultStyle(0), ...look }, record)
  return { marker, line, fill }
}
