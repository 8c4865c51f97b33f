import { expect, test } from 'vitest'
import { archiveName } from './archiveName'

test.each([
  ['Müll/Straße.shp', '4d 81 6c 6c 2f 53 74 72 61 e1 65 2e 73 68 70'],
  ['колодцы.shp', 'aa ae ab ae a4 e6 eb 2e 73 68 70'],
  ['データ/井戸.shp', '83 66 81 5b 83 5e 2f 88 e4 8c cb 2e 73 68 70'],
  ['地图.xml', 'b5 d8 cd bc 2e 78 6d 6c'],
  // With a letter that is rare in China.
  ['長江.shp', 'e9 4c bd ad 2e 73 68 70'],
  ['Größe', '47 72 c3 b6 c3 9f 65'],
])('%s is read as it was written', (name, bytes) => {
  expect(archiveName(Uint8Array.from(bytes.split(' '), (byte) => Number.parseInt(byte, 16)))).toBe(name)
})
