/** The size of a browser's letters where nobody has changed it. */
const usual = 16
/** Beyond it, a phone would show no more than a few words. */
const most = 1.5

const own =
  typeof document === 'undefined'
    ? usual
    : Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || usual

/** Small letters aren't made smaller still: what is read in the rain is as small as it may be. */
const factor = Math.min(most, Math.max(1, own / usual))

/** The size of letters, or of what must grow with them, for whoever has larger ones set in the browser. */
export const letters = (size: number): number => size * factor

/** A row of four titles beside each other is too narrow for their words. */
export const hasLargeLetters = factor >= 1.2
