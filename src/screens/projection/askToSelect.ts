import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** Says what is still missing in a form. */
export const askToSelect = (...labels: string[]): void =>
  Toast.show(words().Analyst_Labels.REGISTRATION_PLEASE_SELECT + labels.join(''))
