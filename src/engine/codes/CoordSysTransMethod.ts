/** Ways from one datum to another, by the codes that stored maps and the analysis pages use. */
export const CoordSysTransMethod = {
  MTH_GEOCENTRIC_TRANSLATION: 9603,
  MTH_MOLODENSKY: 9604,
  MTH_MOLODENSKY_ABRIDGED: 9605,
  MTH_POSITION_VECTOR: 9606,
  MTH_COORDINATE_FRAME: 9607,
  MTH_BURSA_WOLF: 9608,
} as const
