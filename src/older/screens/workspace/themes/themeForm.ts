import type { Layer, MapControl, Map as OpenMap } from '@/bridge/EngineBridge'

export interface ThemeParams {
  layer: Layer
  map: OpenMap
  mapControl: MapControl
  /** The layer is thematic already: the new theme takes its place. */
  isThemeLayer?: boolean
}

/** A colour as pages choose it. */
export const hexOf = (color?: { r: number; g: number; b: number }): string =>
  color
    ? `#${[color.r, color.g, color.b].map((part) => part.toString(16).padStart(2, '0')).join('')}`
    : '#ffffff'

export function partsOf(color: string): [red: number, green: number, blue: number] {
  const number = Number.parseInt(color.slice(1), 16)
  return [number >> 16, (number >> 8) & 255, number & 255]
}
