/*
 * Checks that the limit counts UTF-8 bytes: three letters of 水位高度 take 9 of 10, a fourth would
 * need 12.
 */
import { expect, test } from 'vitest'
import { tableNames } from './tableNames'

test.each([
  ['whole letters', ['水位高度', 'Größenangabe'], ['水位高', 'Größenan']],
  [
    'different names',
    ['水位高度一', '水位高度二', 'population1', 'POPULATION2'],
    ['水位高', '水位_1', 'population', 'POPULATI_1'],
  ],
])('names that are too long are cut to %s', (_, names, cut) => {
  expect(tableNames(names, 10)).toEqual(cut)
})
