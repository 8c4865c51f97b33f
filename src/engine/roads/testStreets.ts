import type { RoadLine } from './buildNetwork'

/** For tests: an avenue crosses a street in its middle. */
export const testStreets: RoadLine[] = [
  {
    positions: [
      [10, 50],
      [10.01, 50],
    ],
    road: 'Main Street',
  },
  {
    positions: [
      [10.005, 49.995],
      [10.005, 50.005],
    ],
    road: 'Oak Avenue',
  },
]
