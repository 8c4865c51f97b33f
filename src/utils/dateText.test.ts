/*
 * Stubs the page's language and the browser's list of languages, then checks the order of day and
 * month, the clock and the Latin digits.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dateText } from './dateText'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['fr', ['en-US'], /^1 janv\. 2027.* 15:59$/],
  ['en', ['fr', 'en-GB'], /^1 Jan 2027, 15:59$/],
  ['ar', [], /2027/],
])('a moment reads as the language %s writes it', (lang, languages, expected) => {
  vi.stubGlobal('document', { documentElement: { lang } })
  vi.stubGlobal('navigator', { languages })
  expect(dateText(new Date(2027, 0, 1, 15, 59).getTime())).toMatch(expected)
})
