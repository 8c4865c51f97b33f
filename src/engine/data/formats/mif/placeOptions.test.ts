/*
 * Checks which option `placeOptions` names first for a head and the definition of its system, from
 * heads that already say enough to those that put the objects elsewhere.
 */
import { expect, test } from 'vitest'
import { placeOptions } from './placeOptions'

/**
 * With datum 104 in the head, these shifts call for `-a_srs`; under 79 they change nothing.
 */
const bessel = '+ellps=bessel +towgs84=598.1,73.7,418.2,0.202,0.045,-2.455,6.7 +units=m +no_defs'
const europe = '+proj=laea +lat_0=52 +lon_0=10 +x_0=4321000 +y_0=3210000 +ellps=GRS80 +units=m +no_defs'

test.each<[string, string, string, string | undefined]>([
  [
    'has its datum',
    'Earth Projection 8, 79, "m", -2, 49, 0.99, 400000, -100000',
    `+proj=tmerc ${bessel}`,
    undefined,
  ],
  ['lacks its datum', 'Earth Projection 8, 104, "m", 9, 0, 1, 3500000, 0', `+proj=tmerc ${bessel}`, '-a_srs'],
  ['lies in the world', 'Earth Projection 1, 104', '+proj=longlat +datum=WGS84 +no_defs', undefined],
  ['lost how far it was moved', 'Earth Projection 29, 115, "m", 10, 52, 90', europe, '-s_srs'],
  ['has no projection left', 'NonEarth Units "m"', europe, '-s_srs'],
  ['never had a place', 'NonEarth Units "m"', '', undefined],
])('a file that %s', (_, place, definition, option) => {
  const head = `Version 300\nCharset "UTF-8"\nCoordSys ${place}\nColumns 1\n`
  // An empty list gives undefined here, so that stands for "nothing to add".
  expect(placeOptions(head, { name: '', definition })[0]).toBe(option)
})
