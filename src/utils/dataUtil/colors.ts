export interface Rgb {
  r: number
  g: number
  b: number
}

export const checkColor = (text: string) => /^#([\da-f]{3}|[\da-f]{6})$/i.test(text)

/** The channels of "#abc" or "#aabbcc". Any other text comes back in lower case. */
export function colorRgba(text: string, alpha = 1): (Rgb & { a: number }) | string {
  const color = text.toLowerCase()
  if (!checkColor(color)) return color
  const digits = color.length === 4 ? color.replace(/[^#]/g, '$&$&') : color
  const channel = (at: number) => Number.parseInt(digits.slice(at, at + 2), 16)
  return { r: channel(1), g: channel(3), b: channel(5), a: alpha }
}

/** Whether light letters are read more easily on this colour than dark ones. */
export function isDarkColor(text: string): boolean {
  const color = colorRgba(text)
  return typeof color === 'object' && 0.299 * color.r + 0.587 * color.g + 0.114 * color.b < 128
}

export function colorHex({ r, g, b }: Rgb): string {
  return `#${[r, g, b].map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`
}
