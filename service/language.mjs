/** The application's own codes of its languages. @typedef {'EN' | 'CN' | 'TR' | 'JA' | 'FR' | 'AR'} Language */

/** @type {Record<string, Language>} */
const languages = { en: 'EN', zh: 'CN', tr: 'TR', ja: 'JA', fr: 'FR', ar: 'AR' }
/** For `lang` in a page. */
export const langOf = (/** @type {Language} */ language) =>
  Object.keys(languages).find((lang) => languages[lang] === language) ?? 'en'

/**
 * The language that whoever asks reads best: named in the address by its code, as the application does it, or the first one
 * of the browser's that there is.
 * @param {import('node:http').IncomingMessage} request
 * @returns {Language}
 */
export function languageOf(request) {
  const named = new URL(request.url ?? '', 'http://localhost').searchParams.get('language')
  const wanted = (request.headers['accept-language'] ?? '').toLowerCase().split(',')
  const read = wanted.map((each) => languages[each.trim().slice(0, 2)])
  return Object.values(languages).find((each) => each === named) ?? read.find(Boolean) ?? 'EN'
}
