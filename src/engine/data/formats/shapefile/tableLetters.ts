import { guessLetters } from '../guessLetters'

/** Which letters the texts of a dBASE table are written in. */

/**
 * What the table's own mark means, in the names that browsers have for letters. The commonest one, 87, says no more than
 * "those of the machine that wrote it".
 */
const marked: Record<number, string> = {
  3: 'windows-1252',
  19: 'shift_jis',
  38: 'ibm866',
  77: 'gbk',
  78: 'euc-kr',
  79: 'big5',
  80: 'windows-874',
  88: 'windows-1252',
  89: 'windows-1252',
  101: 'ibm866',
  120: 'big5',
  121: 'euc-kr',
  122: 'gbk',
  123: 'shift_jis',
  124: 'windows-874',
  125: 'windows-1255',
  126: 'windows-1256',
  200: 'windows-1250',
  201: 'windows-1251',
  202: 'windows-1254',
  203: 'windows-1253',
}

/** Numbers that programs write into the ".cpg" file beside the table. */
const numbered: Record<string, string> = {
  '65001': 'utf-8',
  '936': 'gbk',
  '950': 'big5',
  '949': 'euc-kr',
  '932': 'shift_jis',
  '874': 'windows-874',
  '88591': 'windows-1252',
}

/**
 * The file beside the table says it best, then the table's mark. Where neither speaks, the texts themselves show it.
 */
export function tableLetters(beside: string, mark: number, sample: Uint8Array): string {
  return named(beside) ?? marked[mark] ?? guessLetters(sample)
}

function named(text: string): string | undefined {
  const name = text.trim().toLowerCase()
  if (name === '') return undefined
  for (const label of [name, name.replace(/[\s_]/g, '-')])
    try {
      return new TextDecoder(label).encoding
    } catch {
      // Not a name that browsers know.
    }
  const number = /^[^\d]*([\d-]+)$/.exec(name)?.[1]?.replaceAll('-', '') ?? ''
  return numbered[number] ?? (/^125\d$/.test(number) ? `windows-${number}` : undefined)
}
