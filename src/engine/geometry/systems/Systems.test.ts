import { expect, test } from 'vitest'
import { Systems } from './Systems'

const systems = await Systems.open()

test.each([
  ['utm zone 50n wgs', 32650],
  ['2056', 2056],
  ['hong kong 1980 grid', 2326],
])('"%s" finds its system', (words, code) => {
  expect(systems.search(words).map((system) => system.code)).toContain(code)
})

test('of all that fit the words, those in use at the place come first', () => {
  expect(systems.search('british west indies')[0]?.code).toBe(2000)
  expect(systems.search('british west indies', [-61.6, 12.1])[0]?.code).toBe(2003)
})
