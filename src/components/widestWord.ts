/** Chinese and Japanese signs are as wide as they are high. */
const isWide = (word: string) => /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u.test(word)

/**
 * How wide the widest word of some titles is, in parts of the size of its letters. A title with lines of its own is to keep
 * these. `letter` and `sign` say how wide one of a word is: signs may go on in a second line, so half their width is enough.
 */
export function widestWord(titles: readonly string[], letter = 0.65, sign = 0.55): number {
  const pieces = titles.flatMap((title) => title.split(title.includes('\n') ? '\n' : ' '))
  return Math.max(0, ...pieces.map((piece) => piece.trim().length * (isWide(piece) ? sign : letter)))
}
