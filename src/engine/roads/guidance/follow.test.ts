/*
 * Checks how fixes are matched to a course and what is announced from a given metre of it. Courses
 * and fixes are written as metres around a crossing and turned into degrees, so expected distances
 * can be read off the text. `follow` is fed one fix after another, each result going into the next
 * call, because the same place can belong to different metres of a course.
 */
import { describe, expect, test } from 'vitest'
import { lineLength } from '../../geometry/lineLength'
import type { WayStep } from '../types'
import { courseOf, progressAt } from './course'
import { type Followed, follow, setOff } from './follow'

/** Places as metres east and north of a crossing, "20,0 50,-90", each with metres around it: "50,-90~900". */
const places = (text: string) =>
  text.split(' ').map((place) => {
    // A place without "~" gets an accuracy of 5 m; "50,-90~900" gives 50 east, 90 south and 900 m.
    const [east = 0, north = 0, accuracy = 5] = place.split(/[,~]/).map(Number)
    // Metres per degree of longitude and latitude near 50° north; a degree of longitude is shorter
    // there.
    return { place: [10 + east / 71_696, 50 + north / 111_229], accuracy }
  })

type Step = [by: string, turn: number, road?: string, floor?: string]
function courseBy(...steps: Step[]) {
  const told = steps.map(([by, turn, road = '', floor]): WayStep => {
    const positions = places(by).map(({ place }) => place)
    return { positions, length: lineLength(positions), road, floor, turn }
  })
  return courseOf({ length: told.reduce((sum, { length }) => sum + length, 0), steps: told })
}

/**
 * Out 300 m, back 200 m, then 400 m north: 900 m in all. The place "200,0" is metre 200 on the way
 * out and metre 400 on the way back.
 */
const turningBack = courseBy(
  ['0,0 300,0', 7, 'Quay'],
  ['300,0 100,0', 4, 'Quay'],
  ['100,0 100,400', 12, 'Mole'],
)
/** The corridor of the upper floor lies above that of the lower one. */
const upstairs = courseBy(['0,0 100,0', 13, '', 'F1'], ['100,0 0,0', 12, '', 'F2'])

// The last number is the metre of the course. "230,0" after the turn at 300 is 300 + 70 = 370, and
// "95,200" is 500 + 200 = 700. Two fixes far off leave the state as it was and the third makes it
// astray, while the metre stays at 50.
test.each<[string, typeof upstairs, string, Followed['state'], number]>([
  ['beside the middle of the road', turningBack, '50,8', 'under way', 50],
  ['on a road that is taken twice, the first time', turningBack, '150,3 180,-4 200,2', 'under way', 200],
  ['there the second time', turningBack, '250,0 290,0 297,0 270,0 230,0', 'under way', 370],
  ['below the corridor that comes later', upstairs, '60,0 75,0 70,4', 'under way', 70],
  ['in that corridor', upstairs, '90,0 99,0 80,0 60,0', 'under way', 140],
  ['two streets away, twice', turningBack, '50,0 50,-90 50,-99', 'under way', 50],
  ['two streets away, for good', turningBack, '50,0 50,-90 50,-99 50,-110', 'astray', 50],
  ['anywhere within a kilometre', turningBack, '50,0 50,-90~900 50,-99~900 50,-110~900', 'under way', 50],
  ['back on the way after a short cut', turningBack, '40,0 45,90 50,130 55,170 95,200', 'under way', 700],
  ['at the end', turningBack, '100,320 100,360 102,392', 'arrived', 892],
])('knows who is %s', (_, course, heard, state, at) => {
  // Fixes come one second apart, starting from `setOff`.
  const followed = places(heard).reduce<Followed>(
    (last, position, n) => follow(course, last, { ...position, time: 1000 * (n + 1) }),
    setOff,
  )
  expect(followed.state).toBe(state)
  // 12 m leaves room for fixes beside the way, yet tells the two passes apart in these rows.
  expect(Math.abs(followed.at - at)).toBeLessThan(12)
})

describe('what comes next', () => {
  // The steps end at 200, 300 and 350 m. From 150 the end at 200 is passed over for its turn 0, so
  // the next turn is 150 m away.
  const course = courseBy(['0,0 200,0', 0, 'Quay'], ['200,0 300,0', 3, 'Pier'], ['300,0 300,50', 12, 'Mole'])
  test.each([
    // A road that only changes its name asks for nothing.
    [150, { turn: 3, toTurn: 150, rest: 200, road: 'Mole' }],
    [320, { turn: 12, toTurn: 30, rest: 30, road: '' }],
  ])('after %d m', (at, next) => {
    const { turn, road, ...metres } = progressAt(course, at)
    expect({
      turn,
      road,
      toTurn: Math.round(metres.toTurn),
      rest: Math.round(metres.rest),
    }).toEqual(next)
  })

  test('a lift has metres, though it goes nowhere on the map', () => {
    const [{ place }] = places('0,0')
    const lift: WayStep = { positions: [place, place], length: 4, road: '', floor: 'F1', turn: 12 }
    // Both positions are the same, so the drawn length is 0 and the step's own 4 m are shared
    // among its pairs. With one pair, 4 - 1 = 3 m remain.
    expect(progressAt(courseOf({ length: 4, steps: [lift] }), 1).rest).toBe(3)
  })
})
