import { getLanguage, type LanguagePack } from '@/language'

const NOT_IN_NAMES = new Set("!#$%&'()*,./:;<=>?@[]^`{|}~—‘“”…、。【】！（），：；？￥")
const LEFT_OUT_OF_NAMES = new Set('!$%&()*+,./:;<=>?[\\]^`{|}·‘’“”。《》「」【】，？')

export type Check = { result: true; error?: undefined } | { result: false; error: string }

/** Whether a dataset, map, layer or file may be called so; when not, the error says why in the user's language. */
export function isLegalName(name = '', language = 'CN'): Check {
  const fault = faultOfName(name)
  return fault ? { result: false, error: getLanguage(language).Prompt[fault] } : { result: true }
}

function faultOfName(name: string): keyof LanguagePack['Prompt'] | undefined {
  if (name === '') return 'ERROR_INFO_EMPTY'
  if (NOT_IN_NAMES.has(name[0]) || /^[\d_]/.test(name)) return 'ERROR_INFO_START_WITH_A_LETTER'
  if ([...name].some((character) => NOT_IN_NAMES.has(character))) return 'ERROR_INFO_ILLEGAL_CHARACTERS'
}

/**
 * The nearest legal name, for names that are proposed: whoever agrees isn't to be refused. A date or a number gets
 * `start` in front, for no name begins with a digit.
 */
export function proposedName(wanted = '', start = 'Data'): string {
  if (!faultOfName(wanted)) return wanted
  const letters = [...wanted].map((character) => (NOT_IN_NAMES.has(character) ? ' ' : character))
  const name = letters.join('').replace(/\s+/g, ' ').trim()
  return faultOfName(name) ? `${start} ${name}`.trim() : name
}

/**
 * Turns any text into a name: what stands before the first Latin letter goes, then the first `remove`, or without
 * it every blank and every character that names can't hold. A text without a Latin letter keeps its beginning.
 */
export function getLegalName(name = '', remove = ''): string {
  const trimmed = name.trim()
  const fromLetter = trimmed.slice(Math.max(trimmed.search(/[A-Za-z]/), 0))
  if (remove) return fromLetter.replace(remove, '')
  return [...fromLetter.replace(/\s|\u2014\u2014/g, '')]
    .filter((character) => !LEFT_OUT_OF_NAMES.has(character))
    .join('')
}

/** The file name at the end of an address or path, up to its first dot. */
export function getNameByURL(url: string): string {
  const separator = url.includes('/') ? '/' : '\\'
  if (!url.includes(separator)) return url
  return url.slice(url.lastIndexOf(separator) + 1).split('.')[0]
}

/** A file name without its last extension. */
export function getFileNameWithOutExt(name: string): string {
  return name.includes('.') ? name.slice(0, name.lastIndexOf('.')) : name
}
