/*
 * Runs `legendLabel` over pairs of title and label: ranges of type 3, titles that only look like
 * one, and names with an alias.
 */
import { expect, test } from 'vitest'
import { legendLabel } from './legendLabel'

/**
 * Past 21 digits `toFixed` answers in exponent form, here still longer than 12 characters and
 * starting with 3, which is what becomes "max", or "min" with a minus.
 */
const endless = '340282346638528860000000000000000000000'

test.each([
  [3, '0.5 <= X < 1.25', '0.50~1.25'],
  [3, `-${endless} < X < 10`, 'min~10.00'],
  [3, `30 <= X < ${endless}`, '30.00~max'],
  [3, '20 <= X < 10', '10.00~20.00'],
  [3, '2030', '2030'],
  [3, '18~64', '18~64'],
  [1, 'Wells of Ömer', 'Wells of Ömer'],
  [4, 'Default_Tagging', 'My Marks', 'Label_Customer#'],
  [4, '18~64', '18~64', 'Field'],
])('names a legend item of type %d: %s', (type, title, label, alias?: string) => {
  expect(legendLabel({ type, title, alias })).toBe(label)
})
