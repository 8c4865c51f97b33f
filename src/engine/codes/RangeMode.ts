/** How values are divided into classes. */
export const RangeMode = {
  EQUALINTERVAL: 0,
  SQUAREROOT: 1,
  STDDEVIATION: 2,
  LOGARITHM: 3,
  QUANTILE: 4,
  CUSTOMINTERVAL: 5,
} as const
