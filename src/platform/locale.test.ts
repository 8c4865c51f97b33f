/*
 * Checks that language tags get their usual region and lose a script name.
 */
import { expect, test } from 'vitest'
import { withRegion } from './locale'

test.each([
  ['fr', 'fr-FR'],
  ['zh', 'zh-CN'],
  ['zh-Hans', 'zh-CN'],
  ['zh-Hant-TW', 'zh-TW'],
  ['en-GB', 'en-GB'],
  ['C', 'en-US'],
])('%s is %s', (tag, expected) => {
  expect(withRegion(tag)).toBe(expected)
})
