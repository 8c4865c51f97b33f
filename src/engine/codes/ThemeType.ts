/** Kinds of thematic layer. A layer without a theme has the code 0. */
export const ThemeType = {
  UNIQUE: 1,
  RANGE: 2,
  GRAPH: 3,
  GRADUATEDSYMBOL: 4,
  DOTDENSITY: 5,
  LABEL: 7,
  LABELUNIQUE: 8,
  LABELRANGE: 9,
  GRIDUNIQUE: 11,
  GRIDRANGE: 12,
} as const
