/** Each code is the unit's length in tenths of a millimetre, the mile counted as 1,609 m. */
export const RadiusUnit = {
  MiliMeter: 10,
  CentiMeter: 100,
  DeciMeter: 1000,
  Meter: 10000,
  KiloMeter: 10000000,
  Yard: 9144,
  Inch: 254,
  Foot: 3048,
  Mile: 16090000,
} as const
