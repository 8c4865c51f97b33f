/*
 * Picks the text shown for a failed registration: by the error's `code` first, then by its `name`,
 * else a general one.
 */
import { words } from '@/language'

/** What the engine says of a registration that failed, in the user's words. */
export function whyNotRegistered(error: unknown): string {
  const { Application, Analyst_Prompt, Analyst_Labels } = words()
  // The cast checks nothing. An object with neither field, such as the {} passed for an empty
  // answer, ends at the general text.
  const { name, code = '' } = error as Error & { code?: string }
  const byCode: Record<string, string> = {
    'in-line': Application.POINTS_IN_LINE,
    'too-few': Analyst_Prompt.REGISTRATION_POINTS_NUMBER_ERROR,
    moved: Application.REGISTERED_ALREADY,
  }
  const byName: Record<string, string> = {
    WrongKind: Application.ONLY_UPRIGHT,
    Damaged: Application.FILE_UNREADABLE,
    NoRoom: Application.DEVICE_FULL,
    BadValue: Application.BEYOND_SYSTEM,
  }
  return byCode[code] ?? byName[name] ?? Analyst_Labels.REGISTRATION_EXECUTE_FAILED
}
