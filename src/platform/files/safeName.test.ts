import { expect, test } from 'vitest'
import { safeName } from './safeName'

test.each([
  '张三 的地图_2 (a)-b.pqb',
  'Müller Inc.',
  'Label_Anna#.pqb',
  'anna+gis@example.org',
  '50% slope.tif',
  '.hidden',
])('keeps the ordinary name "%s"', (name) => {
  expect(safeName(name)).toBe(name)
})

test('no two names meet in one file, and none acts as a path', () => {
  const names = [
    '.',
    '..',
    '/',
    '\\',
    'a/b',
    'a\\b',
    'a%2Fb',
    'a%252Fb',
    'a:b',
    'a\0b',
    '%/',
    '%%2F',
    '../a',
    'a_b',
  ]
  const long = ['字'.repeat(300), `${'字'.repeat(299)}子`, `${'字'.repeat(300)}.pqb`]
  const safe = [...names, ...long].map(safeName)
  expect(new Set(safe).size).toBe(names.length + long.length)
  for (const name of safe) {
    expect(name).not.toMatch(/^\.{1,2}$|[/\\\0]/)
    expect(new TextEncoder().encode(name).length).toBeLessThanOrEqual(200)
  }
  expect(safe.at(-1)).toMatch(/^字.*\.pqb$/)
})

test('an empty name is refused', () => {
  expect(() => safeName(' ')).toThrow(expect.objectContaining({ code: 'bad-name' }))
})
