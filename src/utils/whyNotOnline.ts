import { Refusal } from '@/bridge/EngineBridge'
import { getLanguage } from '@/language'
import { HttpError } from '@/platform/http'
import { GLOBAL } from './GLOBAL'

/** What kept a server from doing what was asked, in the user's words; empty when nobody knows. */
export function whyNotOnline(error: unknown): string {
  const { Prompt, Application } = getLanguage(GLOBAL.language)
  if (error instanceof HttpError) return Prompt.NETWORK_ERROR
  return error instanceof Refusal && error.status === 401 ? Application.LOGIN_ENDED : ''
}
