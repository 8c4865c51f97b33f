/** All digits that a computed number has. Those behind the fifteenth only tell how computers count. */
export const exactText = (number: number): string =>
  number.toLocaleString('en', {
    useGrouping: false,
    maximumSignificantDigits: Number.isInteger(number) ? 21 : 15,
  })
