/*
 * Checks by tables which texts pass for each kind of value, with which message the others fail,
 * and what font size a typed text gives.
 */
import { expect, test } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import { checkValue, typedFontSize, type ValueKind } from './checkValue'

GLOBAL.language = 'EN'

// An undefined error means that the text passes. The empty text passes as "default" and "http" but
// not as "number", while a single blank does pass as a number.
test.each<[ValueKind, string, string | undefined]>([
  ['default', '', undefined],
  ['number', '-2.5', undefined],
  ['number', '.5', undefined],
  ['number', '1e3', undefined],
  ['number', ' ', undefined],
  ['number', '', 'This is not a number'],
  ['number', '-', 'This is not a number'],
  ['number', '1.2.3', 'This is not a number'],
  ['number', '0x10', 'This is not a number'],
  ['name', 'Gate', undefined],
  ['name', '1abc', 'The name can only start with a letter.'],
  ['note', 'Pipe 2"', undefined],
  ['note', 'ب'.repeat(100), undefined],
  ['note', '1abc', 'The name can only start with a letter.'],
  ['text', '5 m?', undefined],
  ['text', '\u3000\u200B', 'Please enter text'],
  ['http', '', undefined],
  ['http', 'https://example.org/gate?id=3', undefined],
  ['http', 'javascript:alert(1)//http://example.org', 'Invalid url'],
])('%s "%s": %s', (kind, text, error) => {
  expect(checkValue(text, kind, 'EN').error).toBe(error)
})

// Text that gives no leading digits falls back to 1, as ".5" does; "0" does parse, so it stays 0.
test.each([
  ['05', 5],
  ['', 1],
  ['3.', 3],
  ['x7', 7],
  ['.5', 1],
  ['0', 0],
])('the font size "%s" is %i', (text, size) => {
  expect(typedFontSize(text)).toBe(size)
})
