/** Signs of the plain alphabet, and bytes of a Chinese letter that is no rare one. */
const chinese = /^(?:[ -~]|[\xa1-\xf7][\xa1-\xfe])*$/
/** The older Russian letters lie in these two places. */
const russian = /^[ -~\x80-\xaf\xe0-\xf1]*$/
/** Western letters of old stand alone among others. */
const western = /^(?:[ -~]|[\x80-\xa5\xe1](?![\x80-\xff]))*$/
const westernLetters = [...'ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑ']

/**
 * Names in an archive come in UTF-8, whatever it says of itself, or in the letters of the computer that packed it, which
 * only the names themselves show.
 */
export function archiveName(name: Uint8Array): string {
  const utf8 = decoded(name, 'utf-8')
  if (utf8 !== undefined) return utf8
  const bytes = String.fromCharCode(...name)
  if (western.test(bytes))
    return bytes.replace(/[\x80-\xff]/g, (byte) => westernLetters[byte.charCodeAt(0) - 128] ?? 'ß')
  if (!chinese.test(bytes)) {
    if (russian.test(bytes)) return decoded(name, 'ibm866')!
    const japanese = decoded(name, 'shift_jis') ?? ''
    // Syllables that are half as wide are what Chinese letters look like there.
    if (/[ぁ-ヺ]/.test(japanese) && !/[｡-ﾟ]/.test(japanese)) return japanese
  }
  return new TextDecoder('gb18030').decode(name)
}

/** Undefined for bytes that are no letters there. */
function decoded(name: Uint8Array, letters: string): string | undefined {
  try {
    return new TextDecoder(letters, { fatal: true }).decode(name)
  } catch {
    return undefined
  }
}
