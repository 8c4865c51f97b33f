/** Whether a text reads as one decimal number as a whole. Blanks around it don't matter, and blanks alone are zero. */
export const isNumberText = (text: string) => /^\s*([+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?)?\s*$/i.test(text)
