import { channelsOf } from './colorSchemes'
import type { ThemeClass } from './types'

/** Pixels of cells whose classes are known by their places among `items`; −1 and hidden ones aren't drawn. */
export function cellColors(classes: Int16Array, items: readonly ThemeClass[]): Uint32Array {
  const colors = items.map(({ visible, color }) => (visible ? packed(color) : 0))
  const pixels = new Uint32Array(classes.length)
  for (let i = 0; i < pixels.length; i++) pixels[i] = colors[classes[i]!] ?? 0
  return pixels
}

/** From the top byte on: alpha, blue, green, red, as pixels lie in memory. */
function packed(color: string): number {
  const [red, green, blue] = channelsOf(color)
  return ((255 << 24) | (blue! << 16) | (green! << 8) | red!) >>> 0
}
