/** A view with a higher level is drawn above one with a lower level. */
export const zIndexLevel = {
  NAG_TWO: 0.01,
  NAG_ONE: 0.1,
  ONE: 10,
  TWO: 100,
  THREE: 1000,
  FOUR: 10000,
  FIVE: 100000,
  SYSTEM: 1000000,
}
