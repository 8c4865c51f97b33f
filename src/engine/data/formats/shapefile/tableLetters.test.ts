/*
 * Checks whom `tableLetters` believes: first the text of the file beside the table, then the
 * table's own mark, then a sample of its texts. Where a case gives sources that disagree, the
 * expected name shows which one won.
 */
import { expect, test } from 'vitest'
import { tableLetters } from './tableLetters'

const bytes = (...values: number[]) => Uint8Array.from(values)
const utf8 = new TextEncoder().encode('Straße 水井')
const chinese = bytes(0x41, 0xcb, 0xae, 0xbe, 0xae, 0x20)
const russian = bytes(0xca, 0xee, 0xeb, 0xee, 0xe4, 0xe5, 0xf6)
const western = bytes(0x53, 0xfc, 0x64, 0x20)

// 0x64 is 100, which stands for 852 and holds against a sample that isn't UTF-8. Mark 1 stands for
// 437 but yields to a UTF-8 sample. 87 stands for no letters at all, so the sample decides.
test.each<[string, beside: string, mark: number, sample: Uint8Array, letters: string]>([
  ['the file beside it', 'UTF-8', 77, western, 'utf-8'],
  ['a number beside it', '936', 0, western, 'gbk'],
  ['words and a number beside it', 'ANSI 1251', 0, western, 'windows-1251'],
  ['a bare number of old letters beside it', '850', 0, western, '850'],
  ['a standard without its lines beside it', 'ISO 88592', 0, western, 'iso-8859-2'],
  ['a short name beside it', 'CP1252', 77, western, 'windows-1252'],
  ['old Russian letters beside it', 'OEM 866', 0, western, 'ibm866'],
  ['a name without its line beside it', 'UTF8', 77, western, 'utf-8'],
  ['its own mark of old letters', '', 0x64, western, '852'],
  ['its own mark, when the file beside it says nothing', 'whatever', 0x4d, western, 'gbk'],
  ['its texts, in the letters of today', '', 0, utf8, 'utf-8'],
  ['its texts, when its mark is an older one', '', 1, utf8, 'utf-8'],
  ['its texts, in Chinese', '', 0, chinese, 'gbk'],
  ['its texts, when its mark says nothing', '', 87, russian, 'windows-1251'],
  ['its texts, in German', '', 0, western, 'windows-1252'],
])('a table tells its letters by %s', (_, beside, mark, sample, letters) => {
  expect(tableLetters(beside, mark, sample)).toBe(letters)
})
