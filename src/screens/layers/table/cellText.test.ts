/*
 * Checks that a number is shortened only for showing, while the text that editing begins with
 * still converts back to exactly the same number.
 */
import { expect, test } from 'vitest'
import { FieldType } from '@/bridge/EngineBridge'
import { cellText, shownText } from './cellText'

test.each([
  [40 / 11, '3.636364'],
  [12951744.464123, '12951744.464123'],
  [-0.000012345678, '-0.0000123457'],
  [1.5e300, '1.5e+300'],
  [68, '68'],
])('%d is read as %s, and edited as it is', (value, shown) => {
  const cell = { value, fieldInfo: { name: 'Q', type: FieldType.DOUBLE } } as Parameters<typeof cellText>[0]
  expect([shownText(cell), Number(cellText(cell))]).toEqual([shown, value])
})
