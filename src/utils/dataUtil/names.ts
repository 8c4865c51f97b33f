import { getLanguage, type LanguagePack } from '@/language'
import { isTooLong, readableName } from '@/platform/files/safeName'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { withoutMarks } from '../isolated'

const NOT_IN_NAMES = new Set("!#$%&'()*,./:;<=>?@[]^`{|}~—‘“”…、。【】！（），：；？￥")
/** What else no file can bear. */
const NOT_IN_FILES = /["\\]/
const LEFT_OUT_OF_NAMES = new Set('!$%&()*+,./:;<=>?[\\]^`{|}·‘’“”。《》「」【】，？')

export type Check = { result: true; error?: undefined } | { result: false; error: string }

/**
 * Whether a dataset, map, layer or file may be called so; when not, the error says why in the user's language. Blanks at its
 * ends don't belong to a name: whoever takes it leaves them out by `withoutBlanks`.
 */
export function isLegalName(name = '', language = 'CN'): Check {
  const { Application, Prompt } = getLanguage(language)
  if (NOT_IN_FILES.test(name)) return { result: false, error: Prompt.ERROR_INFO_ILLEGAL_CHARACTERS }
  const check = isLegalNote(name, language)
  if (!check.result || !isTooLong(withoutBlanks(name))) return check
  return { result: false, error: Application.NAME_TOO_LONG }
}

/** The same for what is only read and names no file: it may be as long as it likes, and have quotes. */
export function isLegalNote(text = '', language = 'CN'): Check {
  const fault = faultOfName(withoutBlanks(text))
  return fault ? { result: false, error: getLanguage(language).Prompt[fault] } : { result: true }
}

function faultOfName(name: string): keyof LanguagePack['Prompt'] | undefined {
  if (name === '') return 'ERROR_INFO_EMPTY'
  if (NOT_IN_NAMES.has(name[0]) || /^[\d_]/.test(name)) return 'ERROR_INFO_START_WITH_A_LETTER'
  if ([...name].some((character) => NOT_IN_NAMES.has(character)) || /\p{Cc}/u.test(name))
    return 'ERROR_INFO_ILLEGAL_CHARACTERS'
}

/**
 * The nearest legal name, for names that are proposed: whoever agrees isn't to be refused. A date or a number gets
 * `start` in front, for no name begins with a digit.
 */
export function proposedName(wanted = '', start = 'Data'): string {
  const plain = withoutMarks(wanted)
  const readable = plain && readableName(plain)
  if (!faultOfName(readable)) return readable
  const letters = [...readable].map((character) => (NOT_IN_NAMES.has(character) ? ' ' : character))
  const name = withoutBlanks(letters.join('').replace(/\s+/g, ' '))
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
