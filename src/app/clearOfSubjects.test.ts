/*
 * Tests with plain numbers, without a page, how a message evades text fields, how it evades an
 * open question and how a pile of messages moves up to keep the newest in sight.
 */
import { expect, test } from 'vitest'
import { clearOfQuestion, clearOfSubjects, newestInSight } from './clearOfSubjects'

const field = (top: number) => ({ top, bottom: top + 50 })

// A message of 60 at 100 reaches 160 and meets the field from 130 to 180, so it goes to 180 + 12 =
// 192. Four fields would push it to 402, beyond 45% of 844, so it stays at 100.
test.each([
  ['no field', 60, [], 100],
  ['a field above it and one far below', 60, [field(40), field(400)], 100],
  ['a field behind it', 60, [field(130)], 192],
  ['a field behind its last line', 140, [field(220)], 282],
  ['two, one below the other', 60, [field(200), field(130)], 262],
  ['nothing but fields', 60, [130, 200, 270, 340].map(field), 100],
])('a message clears %s', (_, room, fields, top) => {
  expect(clearOfSubjects(100, room, fields, 844)).toBe(top)
})

// 350 is half of the usual height of 700, so 100 becomes 50.
test('on a phone that lies across it begins above the dialogs', () => {
  expect(clearOfSubjects(100, 40, [], 350)).toBe(50)
})

// Above the question at 90 there is 90 - 12 - 40 = 38. For the one at 40 that would be -12, off
// the screen, so the message goes below, to 250 + 12 = 262.
test.each([
  ['stays beside one that is far below', 200, 300, 55],
  ['goes above one', 90, 290, 38],
  ['goes below one that leaves no room above', 40, 250, 262],
  ['stays on one that fills the screen', 12, 378, 55],
])('on a phone that lies across, a message and a question: it %s', (_, top, bottom, expected) => {
  expect(clearOfQuestion(55, 40, { top, bottom }, { top: 0, bottom: 390 })).toBe(expected)
})

// 440 in height has to end 12 above 390, so it begins at -62 and its oldest messages are cut off.
test.each([
  ['that have room stay', 200, 55],
  ['that are too many show the newest', 440, -62],
])('messages %s', (_, room, top) => {
  expect(newestInSight(55, room, { top: 0, bottom: 390 })).toBe(top)
})
