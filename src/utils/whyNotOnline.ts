import { Refusal } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { HttpErrorCode } from '@/platform/http'

/** What kept a server from doing what was asked, in the user's words; empty when nobody knows. */
export function whyNotOnline(error: unknown): string {
  const { Prompt, Application } = words()
  const refusals: Record<number, string> = {
    401: Application.LOGIN_ENDED,
    413: Application.TOO_LARGE_FOR_SERVER,
    507: Application.SERVER_FULL,
  }
  if (error instanceof Refusal) return refusals[error.status] ?? ''
  // Files come by another thread, which tells names and codes of failures but not their classes.
  const { name, code } = error as { name?: string; code?: HttpErrorCode }
  if (name !== 'HttpError') return ''
  return code === 'unlisted' ? Application.SERVER_UNLISTED : Prompt.NETWORK_ERROR
}
