/*
 * Reads raw name bytes by strict UTF-8 first, then by letters guessed from that one name alone.
 */
import { expect, test } from 'vitest'
import { archiveName, lettersOfNames } from './archiveName'

test.each([
  ['Müll/Straße.shp', '4d 81 6c 6c 2f 53 74 72 61 e1 65 2e 73 68 70'],
  ['Île/République.shp', 'd7 6c 65 2f 52 82 70 75 62 6c 69 71 75 65 2e 73 68 70'],
  ['Łąka/Źródło.shp', '9d a5 6b 61 2f 8d 72 a2 64 88 6f 2e 73 68 70'],
  ['Vodní nádrž.dbf', '56 6f 64 6e a1 20 6e a0 64 72 a7 2e 64 62 66'],
  ['колодцы.shp', 'aa ae ab ae a4 e6 eb 2e 73 68 70'],
  ['データ/井戸.shp', '83 66 81 5b 83 5e 2f 88 e4 8c cb 2e 73 68 70'],
  // The second byte of its letter is a backslash elsewhere.
  ['ソフト.shp', '83 5c 83 74 83 67 2e 73 68 70'],
  ['地图.xml', 'b5 d8 cd bc 2e 78 6d 6c'],
  // With a letter that is rare in China.
  ['長江.shp', 'e9 4c bd ad 2e 73 68 70'],
  ['Größe', '47 72 c3 b6 c3 9f 65'],
])('%s is read as it was written', (name, text) => {
  const bytes = Uint8Array.from(text.split(' '), (byte) => Number.parseInt(byte, 16))
  // Only the last row is valid UTF-8, where c3 b6 gives ö. In the first, 81 can't follow 4d, so
  // `archiveName` answers undefined and the guess decides.
  expect(archiveName(bytes) ?? lettersOfNames([bytes]).decode(bytes)).toBe(name)
})
