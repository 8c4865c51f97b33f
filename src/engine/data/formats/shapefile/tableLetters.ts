import { guessLetters } from '@/platform/files/guessLetters'
import { knownLetters } from '@/platform/files/letters'

/** Which letters the texts of a dBASE table are written in. */

/**
 * What the table's own mark means. The commonest one, 87, says no more than "those of the machine that wrote it".
 */
const marked: Record<string, number[]> = {
  437: [1, 9, 11, 13, 15, 17, 21, 24, 25, 27],
  620: [105],
  737: [106, 134],
  850: [2, 10, 14, 16, 18, 20, 22, 26, 29, 37, 55],
  852: [31, 34, 35, 64, 100, 135],
  857: [107, 136],
  860: [36],
  861: [103],
  863: [28, 108],
  865: [8, 23, 102],
  895: [104],
  10006: [152],
  10029: [151],
  macintosh: [4],
  'x-mac-cyrillic': [150],
  ibm866: [38, 101],
  shift_jis: [19, 123],
  gbk: [77, 122],
  'euc-kr': [78, 121],
  big5: [79, 120],
  'windows-874': [80, 124],
  'windows-1250': [200],
  'windows-1251': [201],
  'windows-1252': [3, 88, 89],
  'windows-1253': [203],
  'windows-1254': [202],
  'windows-1255': [125],
  'windows-1256': [126],
  'windows-1257': [204],
}

/** Short texts in these may look like UTF-8. */
const ofTwoBytes = ['gbk', 'big5', 'euc-kr', 'shift_jis']

/**
 * The file beside the table says it best, then the table's mark. Where neither speaks, the texts themselves show it; many
 * programs write UTF-8 and leave the mark that they always wrote.
 */
export function tableLetters(beside: string, mark: number, sample: Uint8Array): string {
  const said = knownLetters(beside)
  if (said) return said
  const ofMark = Object.keys(marked).find((letters) => marked[letters]!.includes(mark))
  if (ofMark && (ofTwoBytes.includes(ofMark) || sample.every((byte) => byte < 128))) return ofMark
  const seen = guessLetters(sample)
  return seen === 'utf-8' ? seen : (ofMark ?? seen)
}
