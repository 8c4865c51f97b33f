import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** Says what is still missing in a form. */
export const askToSelect = (...labels: string[]): void =>
  Toast.show(words().Analyst_Labels.REGISTRATION_PLEASE_SELECT + labels.join(''))

/** The same as a sentence. Some languages end the first words with a colon of their own. */
export const pleaseSelect = (label: string): string =>
  `${words().Analyst_Labels.REGISTRATION_PLEASE_SELECT.replace(/[\s:：]+$/, '')}: ${label}`
