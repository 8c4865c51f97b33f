import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { type Check, isLegalName, isLegalNote, isLegalURL } from '@/utils/dataUtil'
import { isNumberText } from '../Input/isNumberText'
import { typedNumber } from '../Input/typedNumber'

/**
 * "name": what datasets, layers and files can be called; "note": the same letters, however many; "text": any that can be
 * read; "http": the address of a web page, or none.
 */
export type ValueKind = 'default' | 'number' | 'name' | 'note' | 'text' | 'http'

/** Whether a value may leave the input page; when not, the error says why. */
export function checkValue(text: string, kind: ValueKind, language?: string): Check {
  if (kind === 'name') return isLegalName(text, language)
  if (kind === 'note') return isLegalNote(text, language)
  if (kind === 'http' && text !== '') return isLegalURL(text, language)
  if (kind === 'text' && !withoutBlanks(text))
    return { result: false, error: words().Prompt.PLEASE_ENTER_TEXT }
  const isNoNumber = kind === 'number' && (text === '' || !isNumberText(text))
  return isNoNumber ? { result: false, error: words().Prompt.ERROR_INFO_NOT_A_NUMBER } : { result: true }
}

/** The size that is typed into a field of two characters. Without a leading digit it is the smallest. */
export function typedFontSize(text: string): number {
  const typed = Number.parseInt(typedNumber(text).replace(/[^\d.]/g, ''), 10)
  return Number.isNaN(typed) ? 1 : typed
}
