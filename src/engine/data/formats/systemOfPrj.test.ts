/*
 * Builds projection texts that hold no codes, from a spheroid, a datum's name and the numbers of a
 * zone, and checks which code, if any, comparison with the known systems gives them.
 */
import { expect, test } from 'vitest'
import { systemOfPrj } from './systemOfPrj'

/**
 * Each value closes the quote that `geographic` opens before it.
 */
const spheroids = { WGS: 'WGS_1984",6378137,298.257223563', GRS: 'GRS_1980",6378137,298.257222101' }
const geographic = (name: string, spheroid: string) =>
  `GEOGCS["GCS_${name}",DATUM["D_${name}",SPHEROID["${spheroid}]],PRIMEM["Greenwich",0],UNIT["Degree",0.0174532925199433]]`
const transverse = (base: string, meridian: number, scale: number) =>
  `PROJCS["Some_Zone",${base},PROJECTION["Transverse_Mercator"],PARAMETER["False_Easting",500000],` +
  `PARAMETER["False_Northing",0],PARAMETER["Central_Meridian",${meridian}],PARAMETER["Scale_Factor",${scale}],` +
  'PARAMETER["Latitude_Of_Origin",0],UNIT["Meter",1]]'

// Both zones at 9 degrees put places within a centimetre of each other, so the datum's name must
// tell 32632 from 25832.
test.each([
  ['the world', geographic('WGS_1984', spheroids.WGS), 4326],
  ['a zone', transverse(geographic('WGS_1984', spheroids.WGS), 9, 0.9996), 32632],
  ['the same zone of another datum', transverse(geographic('ETRS_1989', spheroids.GRS), 9, 0.9996), 25832],
  [
    'a zone that nobody has numbered',
    transverse(geographic('WGS_1984', spheroids.WGS), 10, 0.9996),
    undefined,
  ],
])('%s is known without its code', (_, text, code) => {
  expect(systemOfPrj(text)?.code).toBe(code)
})
