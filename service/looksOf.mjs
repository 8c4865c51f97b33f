/** Letters of other scripts that look like those of the Latin one. */
const alike = {
  A: 'ΑАᎪꓮ',
  B: 'ΒВᏴꓐꞴ',
  C: 'СᏟⲤꓚ',
  D: 'Ꭰꓓ',
  E: 'ΕЕᎬꓰ',
  F: 'ϜꓝꞘ',
  G: 'ԌᏀᏳꓖ',
  H: 'ΗНᎻⲎꓧ',
  I: 'ΙІӀꓲ',
  J: 'ͿЈᎫꓙꞲ',
  K: 'ΚКᏦⲔꓗ',
  L: 'ᏞⳐꓡ',
  M: 'ΜϺМᎷⲘꓟ',
  N: 'ΝⲚꓠ',
  O: 'ΟОՕⲞꓳ',
  P: 'ΡРᏢⲢꓑ',
  R: 'ƦᎡᏒꓣ',
  S: 'ЅՏᏕᏚꓢ',
  T: 'ΤТᎢⲦꓔ',
  U: 'Սꓴ',
  V: 'ѴᏙꓦ',
  W: 'ԜᎳᏔꓪ',
  X: 'ΧХⲬꓫꞳ',
  Y: 'ΥУҮᎩᎽⲨꓬ',
  Z: 'ΖᏃꓜ',
  a: 'ɑαа',
  b: 'ƄЬᏏ',
  c: 'сᴄⲥꮯ',
  d: 'ԁᏧꓒ',
  e: 'еҽꬲ',
  f: 'քẝꞙꬵ',
  g: 'ƍɡցᶃ',
  h: 'һհᏂ',
  i: 'ɩɪιіӏᎥꙇꭵ',
  j: 'ϳј',
  n: 'ոռ',
  o: 'οσоօᴏᴑⲟꬽ',
  p: 'ρрⲣ',
  q: 'ԛգզ',
  r: 'гᴦⲅꭇꭈꮁ',
  s: 'ƽѕꜱꮪ',
  u: 'ʋυսᴜꞟꭎꭒ',
  v: 'νѵᴠꮩ',
  w: 'ɯѡԝաᴡꮃ',
  x: 'х',
  y: 'ɣʏγуүᶌỿꭚ',
  z: 'ᴢꮓ',
}
const latin = new Map(
  Object.entries(alike).flatMap(([letter, others]) => [...others].map((one) => [one, letter])),
)

/**
 * How a name looks to people: the same for two names that nobody can tell apart. What can't be seen doesn't count, and the
 * accents of Turkish or French do. Empty: nothing can be seen of it.
 */
export const looksOf = (/** @type {string} */ name) =>
  [...name.normalize('NFKD').replace(/[\p{Default_Ignorable_Code_Point}\u2800]/gu, '')]
    .map((letter) => latin.get(letter) ?? letter)
    .join('')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()
