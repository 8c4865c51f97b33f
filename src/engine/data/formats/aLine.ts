/** A track of a single point is a line that begins and ends there: a line has two positions at the least. */
export const aLine = <T>(positions: T[]): T[] =>
  positions.length === 1 ? [...positions, ...positions] : positions
