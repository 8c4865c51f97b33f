/*
 * Reads files through `withNamedCharset` beside a table with Cyrillic letters: a neutral or absent
 * charset gives way to the one guessed from the table, and one that is named stays.
 */
import { expect, test } from 'vitest'
import type { ByteStore } from './CachedFile'
import { withNamedCharset } from './namedCharset'

const stored = (text: string): ByteStore => {
  const content = Uint8Array.from(text, (letter) => letter.charCodeAt(0))
  return { size: content.length, read: (to, at) => to.set(content.subarray(at, at + to.length)) }
}
/** In pieces that end anywhere, as a library reads. */
function read(file: ByteStore): string {
  const whole = new Uint8Array(file.size)
  // In the first case the new beginning has 38 bytes, so the piece at 35 takes 3 from it and 4
  // from the file.
  for (let at = 0; at < file.size; at += 7) file.read(whole.subarray(at, at + 7), at)
  return new TextDecoder('latin1').decode(whole)
}
/**
 * The line end after the charset comes from the file itself, so "\r\n" must survive.
 */
const head = 'Version 300\r\nCharset "WindowsCyrillic"\r\nDelimiter ","\r\nData\r\n'
const other = 'Version 300\nCharset "WindowsTurkish"\nData\n'

test.each([
  ['says that its letters are neutral', head.replace('WindowsCyrillic', 'Neutral'), head],
  [
    'says nothing',
    'Version 300\nDelimiter ","\nData\n',
    'Version 300\nCharset "WindowsCyrillic"\nDelimiter ","\nData\n',
  ],
  ['says its letters', other, other],
])('a file that %s names those of its texts', (_, given, wanted) => {
  // "Колодец", as old Russian tables have it.
  expect(read(withNamedCharset(stored(given), stored('"\xca\xee\xeb\xee\xe4\xe5\xf6"\n')))).toBe(wanted)
})
