/*
 * Feeds whole sentences to `readSentence` and compares the readings, both rounded to four digits
 * because the sums leave tiny remainders. The first is 39 + 54 / 60 = 39.9 degrees, 45.2 - 9.2 =
 * 36 m high, and √3 × 0.01 × 0.8 = 0.01386 m accurate. The damaged one has 0.09 where 0.03 belongs
 * to its checksum.
 */
import { expect, test } from 'vitest'
import { readSentence } from './nmea'

test.each([
  [
    'a corrected position',
    '$GNGGA,081836.00,3954.0000,N,11623.4000,E,4,12,0.8,45.2,M,-9.2,M,1.0,0000*7A',
    { latitude: 39.9, longitude: 116.39, altitude: 36, accuracy: 0.01386 },
  ],
  [
    'a position in the south-west',
    '$GPGGA,081836.00,3354.0000,S,15112.6000,W,1,05,2.0,,M,,M,,*51',
    { latitude: -33.9, longitude: -151.21, altitude: undefined, accuracy: 10.39 },
  ],
  ['no signal', '$GPGGA,081836.00,,,,,0,00,99.99,,,,,,*62', undefined],
  [
    'speed and heading',
    '$GNRMC,081836.00,A,3954.0000,N,11623.4000,E,10.0,84.4,010127,,,A*40',
    { speed: 5.144, heading: 84.4 },
  ],
  ['measured accuracy', '$GNGST,081836.00,1.2,,,,0.03,0.04,0.08*5F', { accuracy: 0.0866 }],
  ['another kind of sentence', '$GPGSV,1,1,00*79', undefined],
  ['a damaged sentence', '$GNGST,081836.00,1.2,,,,0.09,0.04,0.08*5F', undefined],
])('reads %s', (_, sentence, reading) => {
  const rounded = (value: object | undefined) =>
    value &&
    Object.fromEntries(Object.entries(value).map(([key, number]) => [key, number && +number.toPrecision(4)]))
  expect(rounded(readSentence(sentence))).toEqual(rounded(reading))
})
