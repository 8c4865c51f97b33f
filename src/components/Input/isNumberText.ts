/** Whether a text reads as one decimal number as a whole. Blanks around it don't matter, and blanks alone are zero. */
export const isNumberText = (text: string) => /^\s*([+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?)?\s*$/i.test(text)

const numberKeyboards = ['numeric', 'number-pad', 'decimal-pad', 'numbers-and-punctuation']

/** Whether a field with this keyboard takes the text: on the way to a number stand nothing and a lone minus. */
export const isTyped = (text: string, keyboardType = 'default') =>
  !numberKeyboards.includes(keyboardType) || text === '-' || isNumberText(text)
