import { GLOBAL } from './GLOBAL'
import { shownName } from './shownName'

/** Whether a text has letters of a writing that runs to the left. */
export const runsLeft = /[\u0590-\u08FF\uFB1D-\uFEFC]/

/**
 * A name as it stands within a sentence. Where one of them runs to the left, marks around the name keep either from
 * turning the other round.
 */
export function isolated(given: string): string {
  const name = shownName(given)
  return GLOBAL.language === 'AR' || runsLeft.test(name) ? `\u2068${name}\u2069` : name
}

/** A title without such marks, for whatever is stored or sent: nobody would see or type them. */
export const withoutMarks = (title: string): string => title.replace(/[\u2066-\u2069]/g, '')
