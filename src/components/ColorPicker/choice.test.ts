/*
 * Checks that typed text becomes the colour to hand over only once it is whole, and that until
 * then the last whole colour stands in.
 */
import { expect, test } from 'vitest'
import { type Channel, channelsOf, chosen, result, typedChannel, typedHex } from './choice'

const start = chosen('#3366CC')

test.each([
  ['a whole colour', ['#7bb736'], '#7bb736', '#7bb736'],
  ['three digits', ['#abc'], '#abc', '#abc'],
  ['half a colour', ['#12'], '#12', '#3366CC'],
  ['half a colour after a whole one', ['#abc', '#abcd'], '#abcd', '#abc'],
  ['nothing', [''], '#', '#3366CC'],
  ['a letter that is no digit', ['#12', '#12g'], '#12', '#3366CC'],
  ['no leading sign', ['a', 'ab', 'abc'], 'abc', '#3366CC'],
])('the hexadecimal field takes %s', (_, typed, shown, handedOver) => {
  // Each entry is the field's full text after one change, so '#abc' and then '#abcd' shows '#abcd'
  // but hands over '#abc'.
  const choice = typed.reduce(typedHex, start)
  expect(choice.text).toBe(shown)
  expect(result(choice)).toBe(handedOver)
})

// Capitals tell the cases apart: a refused entry keeps '#3366CC', an accepted one is written anew
// in small letters, even when only alpha changes.
test.each<[Channel, string, string]>([
  ['r', '255', '#ff66cc'],
  ['g', '', '#3300cc'],
  ['b', '12x', '#33660c'],
  ['r', '256', '#3366CC'],
  ['r', '-1', '#3366CC'],
  ['r', 'x', '#3366CC'],
  ['a', '0', '#3366cc'],
])('the field of %s takes "%s"', (channel, typed, handedOver) => {
  expect(result(typedChannel(start, channel, typed))).toBe(handedOver)
})

test('a page that was opened with another kind of text hands it back untouched', () => {
  expect(channelsOf(chosen('red'))).toBeUndefined()
  expect(result(chosen('red'))).toBe('red')
})
