import type { MarkerSymbol } from './types'

/** Markers around an object, which stays to be seen in them. They lie above the map alone, so no library has them. */
export const ringSign = -1
export const frameSign = -2

const signOf = (id: number, d: string): MarkerSymbol => ({
  id,
  name: '',
  box: 20,
  paths: [
    { d, stroke: '#FFFFFF', width: 4.4 },
    { d, stroke: 'color', width: 2.4 },
  ],
})

export const signs: ReadonlyMap<number, MarkerSymbol> = new Map([
  [ringSign, signOf(ringSign, 'M2.5 10a7.5 7.5 0 1 0 15 0a7.5 7.5 0 1 0 -15 0z')],
  [frameSign, signOf(frameSign, 'M2.5 7.5V2.5H7.5M12.5 2.5H17.5V7.5M17.5 12.5V17.5H12.5M7.5 17.5H2.5V12.5')],
])
