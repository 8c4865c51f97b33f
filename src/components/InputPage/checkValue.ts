import { words } from '@/language'
import { type Check, isLegalName, isLegalURL } from '@/utils/dataUtil'
import { isNumberText } from '../Input/isNumberText'

/** "name": what datasets, layers and files can be called; "http": the address of a web page, or none. */
export type ValueKind = 'default' | 'number' | 'name' | 'http'

/** Whether a value may leave the input page; when not, the error says why. */
export function checkValue(text: string, kind: ValueKind, language?: string): Check {
  if (kind === 'name') return isLegalName(text, language)
  if (kind === 'http' && text !== '') return isLegalURL(text, language)
  const isNoNumber = kind === 'number' && (text === '' || !isNumberText(text))
  return isNoNumber ? { result: false, error: words().Prompt.ERROR_INFO_NOT_A_NUMBER } : { result: true }
}

/** The size that is typed into a field of two characters. Without a leading digit it is the smallest. */
export function typedFontSize(text: string): number {
  const typed = Number.parseInt(text.replace(/[^\d.]/g, ''), 10)
  return Number.isNaN(typed) ? 1 : typed
}
