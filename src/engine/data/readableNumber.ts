/** A place in degrees is told to the decimetre, and nobody reads further decimals. */
export const readableNumber = (value: number): string =>
  String(Number(Math.abs(value) < 0.001 ? value.toPrecision(6) : value.toFixed(6)))
