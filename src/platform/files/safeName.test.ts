/*
 * Checks that safeName leaves ordinary names alone and gives different names different files, and
 * that readableName makes a legible name of what comes from outside.
 */
import { expect, test } from 'vitest'
import { readableName, safeName } from './safeName'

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

// 'a/b' becomes 'a%2Fb', so a name that already reads 'a%2Fb' has its percent sign escaped and
// becomes 'a%252Fb'.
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
  // Each of these characters takes three bytes, so all three names are cut. The first two differ
  // in their last character alone, which the cut removes, and just the fingerprint tells them
  // apart.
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

test.each([
  ['x"y', 'x y'],
  ['x%22y', 'x y'],
  ['Plan: north / "B"', 'Plan north B'],
  ['Where?.shp', 'Where.shp'],
  ['50% slope', '50% slope'],
  ['\u200B', 'Data'],
])('what comes from outside as %j can be read as %j', (name, readable) => {
  expect(readableName(name)).toBe(readable)
})

test('a long name from outside keeps its ending, and leaves room for a number', () => {
  expect(`${readableName(`${'字'.repeat(300)}.pqb`)}`).toMatch(/^字{50,}\.pqb$/)
  expect(readableName('字'.repeat(300)).length * 3).toBeLessThan(190)
})
