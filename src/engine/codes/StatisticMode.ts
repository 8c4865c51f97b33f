/**
 * Codes, from 1 on, for figures that sum up values.
 */
export const StatisticMode = {
  MAX: 1,
  MIN: 2,
  AVERAGE: 3,
  SUM: 4,
  STDDEVIATION: 5,
  VARIANCE: 6,
} as const
