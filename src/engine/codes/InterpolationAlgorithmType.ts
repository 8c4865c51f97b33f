/** Two of the krigings are asked for under either name. */
export const InterpolationAlgorithmType = {
  IDW: 1,
  RBF: 2,
  KRIGING: 3,
  SIMPLE_KRIGING: 4,
  SimpleKRIGING: 4,
  UNIVERSAL_KRIGING: 5,
  UniversalKRIGING: 5,
} as const
