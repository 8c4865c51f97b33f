/** Blanks of every width, and marks that only steer the letters around them: alone, they look like nothing. */
const unseen =
  '[\\s\\u00AD\\u115F\\u1160\\u180E\\u200B-\\u200F\\u202A-\\u202E\\u2060-\\u206F\\u2800\\u3164\\uFFA0]+'
const atEnds = new RegExp(`^${unseen}|${unseen}$`, 'g')

/** What can be read of a text: nothing remains of one that only holds blanks. */
export const withoutBlanks = (text: string): string => text.replace(atEnds, '')
