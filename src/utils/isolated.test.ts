/*
 * Checks that marks surround a name as soon as either the name or the application's language runs
 * to the left.
 */
import { expect, test } from 'vitest'
import { GLOBAL } from './GLOBAL'
import { isolated } from './isolated'

test.each([
  ['EN', 'Wells#2', 'Wells#2'],
  ['EN', 'آبار', '\u2068آبار\u2069'],
  ['AR', 'Wells#2', '\u2068Wells#2\u2069'],
] as const)('in %s the name %s keeps its own direction', (language, name, shown) => {
  GLOBAL.language = language
  expect(isolated(name)).toBe(shown)
  GLOBAL.language = 'EN'
})
