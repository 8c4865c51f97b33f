/*
 * Checks the arithmetic of the drawn window: walking by portions, then following a conversation
 * that grows or shrinks.
 */
import { expect, test } from 'vitest'
import { earlier, followed, later, newest } from './messageWindow'

test('a long conversation is walked through from end to end without ever drawing much of it', () => {
  // The newest portion is 40, so it starts at 9960. Collecting the indexes in a set shows that no
  // message is skipped on the way up.
  const count = 10_000
  let window = newest(count)
  expect(window).toEqual({ first: 9960, last: count })
  const seen = new Set<number>()
  const look = () => {
    expect(window.last - window.first).toBeLessThanOrEqual(160)
    for (let index = window.first; index < window.last; index++) seen.add(index)
  }
  for (look(); window.first > 0; look()) window = earlier(window)
  expect(seen.size).toBe(count)
  for (; window.last < count; look()) window = later(window, count)
  expect(window.last).toBe(count)
})

// The count before is 100 in each case. With 300 messages the limit of 160 moves `first` to 140.
test.each([
  ['follows the end', { first: 60, last: 100 }, 101, true, { first: 60, last: 101 }],
  ['drops the oldest when it grows long', { first: 0, last: 100 }, 300, true, { first: 140, last: 300 }],
  ['leaves whoever reads older ones alone', { first: 0, last: 60 }, 101, false, { first: 0, last: 60 }],
  ['shows what is left of a history', { first: 60, last: 100 }, 3, false, { first: 0, last: 3 }],
])('%s', (_, window, count, isAtEnd, expected) => {
  expect(followed(window, 100, count, isAtEnd)).toEqual(expected)
})
