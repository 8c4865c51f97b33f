/*
 * Tests where a message that wants to begin at 100 comes to stand on a page with text fields.
 */
import { expect, test } from 'vitest'
import { clearOfFields } from './clearOfFields'

/**
 * Each field is 50 high, so `field(130)` ends at 180.
 */
const field = (top: number) => ({ top, bottom: top + 50 })

test.each([
  ['no field', [], 100],
  ['a field above it and one far below', [field(40), field(400)], 100],
  ['a field behind it', [field(130)], 192],
  ['two, one below the other', [field(200), field(130)], 262],
  ['nothing but fields', [130, 200, 270, 340].map(field), 100],
])('a message clears %s', (_, fields, top) => {
  expect(clearOfFields(100, fields, 844)).toBe(top)
})
