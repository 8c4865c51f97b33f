/*
 * Feeds made-up boxes to a new watcher for each case, over 20 seconds of pretended time, and
 * compares the seconds at which it answers with something.
 */
import { expect, test } from 'vitest'
import { watchParking } from './watchParking'

const area = { label: 0, score: 1, left: 0.2, top: 0.5, right: 0.8, bottom: 1 }
const car = (left: number, label = 2) => ({ label, score: 1, left, top: 0.4, right: left + 0.2, bottom: 0.8 })

/** Looks twice a second, and answers at which seconds somebody was told. */
function tellsAt(placeAt: (second: number) => ReturnType<typeof car>[]): number[] {
  const watch = watchParking(area)
  const seconds = Array.from({ length: 40 }, (_, step) => step / 2)
  return seconds.filter((second) => watch(placeAt(second), second * 1000).length > 0)
}

// The car beside ends at 0.2, just where the area begins. Being away from 7.5 to 9.5 starts the
// five seconds anew at 10, while one missed look doesn't.
test.each<[string, Parameters<typeof tellsAt>[0], number[]]>([
  ['stands there', () => [car(0.4)], [5]],
  ['stands beside the place', () => [car(0)], []],
  ['drives through', (second) => [car(0.2 + second * 0.03)], []],
  ['is a person', () => [car(0.4, 0)], []],
  ['leaves and comes back', (second) => (second > 7 && second < 10 ? [] : [car(0.4)]), [5, 15]],
  ['is hidden for a moment', (second) => (second === 3 ? [] : [car(0.4)]), [5]],
])('a vehicle that %s', (_, placeAt, told) => {
  expect(tellsAt(placeAt)).toEqual(told)
})
