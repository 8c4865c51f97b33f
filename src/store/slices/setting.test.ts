/*
 * Pins how languageFor weighs the device's locale against the offered languages, including unknown
 * codes and locales that match none.
 */
import { expect, test } from 'vitest'
import { languageFor } from './setting'

test.each([
  ['zh-CN', [], 'CN'],
  ['zh-TW', [], 'EN'],
  ['zh-TW', ['FR', 'CN'], 'FR'],
  ['zh-CN', ['EN', 'JA'], 'EN'],
  ['ja-JP', ['EN', 'JA'], 'JA'],
  ['fr-CA', ['xx'], 'FR'],
])('a device that speaks %s, offered %j, gets %s', (locale, supported, language) => {
  expect(languageFor(locale, supported)).toBe(language)
})
