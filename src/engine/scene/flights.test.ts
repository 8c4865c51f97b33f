/*
 * Checks both kinds of flight by sampling the functions they return at chosen seconds. The stops
 * share everything but longitude, heading and time, so a wrong turn or a jerk shows in those
 * alone.
 */
import { expect, test } from 'vitest'
import { flightAlong, flightRound } from './flights'

const stop = (x: number, heading: number, seconds: number) => ({
  x,
  y: 50,
  z: 100,
  heading,
  pitch: -20,
  seconds,
})

test('a flight passes its stops in time, turns the shorter way and neither jumps nor stands between', () => {
  const at = flightAlong([stop(10, 340, 0), stop(10.01, 0, 4), stop(10.03, 20, 4)])
  expect(at(0)).toMatchObject({ x: 10, heading: 340 })
  expect(at(4)).toMatchObject({ x: 10.01, heading: 0 })
  expect(at(8)).toBeNull()
  const way = Array.from({ length: 80 }, (_, n) => at(n / 10)!)
  const steps = way.slice(1).map(({ x }, n) => x - way[n].x)
  expect(Math.min(...steps)).toBeGreaterThan(0)
  // The second leg is the faster: 0.02° in 4 s, at its peak about 0.0007° in a tenth of a second.
  expect(Math.max(...steps)).toBeLessThan(0.001)
  for (const { heading } of way) expect(heading >= 340 || heading <= 20).toBe(true)
  // A single stop is where one is already.
  expect(flightAlong([stop(10, 0, 0)])(0)).toBeNull()
})

test('a flight round a place begins where the camera is and keeps the place in front', () => {
  const at = flightRound([10, 50, 0], { x: 10, y: 49.998, z: 200, heading: 0, pitch: -40 })
  // One round takes 48 s, so 12 s are a quarter: from south of the place to west of it.
  const [start, quarter] = [at(0), at(12)]
  expect(start.y).toBeCloseTo(49.998, 6)
  expect(start.heading % 360).toBeCloseTo(0, 6)
  // From the west one looks to the east.
  expect(quarter.x).toBeLessThan(10)
  expect(quarter.heading).toBeCloseTo(90, 6)
})
