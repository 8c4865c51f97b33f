import { guessLetters } from '@/platform/files/guessLetters'
import type { ByteStore } from './CachedFile'

/** What MIF files call the letters that have other names here. */
const charsets: Record<string, string> = {
  'windows-1250': 'WindowsLatin2',
  'windows-1251': 'WindowsCyrillic',
  'windows-1252': 'WindowsLatin1',
  'windows-1253': 'WindowsGreek',
  'windows-1254': 'WindowsTurkish',
  'windows-1255': 'WindowsHebrew',
  'windows-1256': 'WindowsArabic',
  'windows-1257': 'WindowsBalticRim',
  gbk: 'WindowsSimpChinese',
  big5: 'WindowsTradChinese',
  shift_jis: 'WindowsJapanese',
  'euc-kr': 'WindowsKorean',
  850: 'CodePage850',
  852: 'CodePage852',
  857: 'CodePage857',
}
const headSize = 1 << 10
const sampleSize = 1 << 20

/** A MIF file that says in which letters it is written: where it doesn't, the texts of its table (".mid") show it. */
export function withNamedCharset(file: ByteStore, table: ByteStore | undefined): ByteStore {
  const plain = new TextDecoder('latin1')
  const head = plain.decode(startOf(file, headSize))
  const said = /^charset\s+"([^"]*)"/im.exec(head)
  if (said && !/^neutral$/i.test(said[1]!)) return file
  const charset = charsets[guessLetters(startOf(table ?? file, sampleSize))]
  const version = /^version\s+\d+\s*?\n/im.exec(head)
  if (!charset || !version) return file

  // Nothing but these two lines may stand before it.
  const end = version.index + version[0].length
  const rest = said ? said.index + said[0].length : end
  const line = `Charset "${charset}"${said ? '' : '\n'}`
  const start = new TextEncoder().encode(version[0] + line)
  return {
    size: file.size - rest + start.length,
    read(into, at) {
      const own = start.subarray(at, at + into.length)
      into.set(own)
      if (own.length < into.length)
        file.read(into.subarray(own.length), at + own.length - start.length + rest)
    },
    close: () => file.close?.(),
  }
}

function startOf(file: ByteStore, most: number): Uint8Array {
  const bytes = new Uint8Array(Math.min(most, file.size))
  file.read(bytes, 0)
  return bytes
}
