/** Colours of animated symbols are numbers: 65,536 × red + 256 × green + blue. */

/** "#rrggbb". What lies above the three low bytes says nothing. */
export const colorText = (packed: number): string => `#${(packed & 0xffffff).toString(16).padStart(6, '0')}`

/** Nothing when the text is no colour of six digits. */
export function packedColor(text: string): number | undefined {
  const [, digits] = /^#?([\da-f]{6})$/i.exec(text) ?? []
  return digits ? Number.parseInt(digits, 16) : undefined
}
