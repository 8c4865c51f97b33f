import { useSyncExternalStore } from 'react'
import { filled, words } from '@/language'
import { certificateEnd } from '@/platform/certificateEnd'
import { installation } from '@/platform/installation'
import { certificateNotice } from '@/platform/limits'
import { dateText } from '@/utils/dateText'

export interface Readiness {
  state: string
  isComplete?: true
  /** What is still under way, or holds it up. */
  detail?: string
}

/**
 * Whether this device can go into the field, in words. Nothing where the application can't be kept on it, and until it is
 * known.
 */
export function useReadiness(): Readiness | undefined {
  const { hasMaps, share = 0, fault } = useSyncExternalStore(installation.onChange, installation.current)
  const end = useSyncExternalStore(certificateEnd.onChange, certificateEnd.current)
  const { Application } = words()
  if (!installation.isPossible() || (hasMaps && share === 0 && !fault)) return undefined
  const isReady = hasMaps && share === 1
  const state = isReady
    ? Application.FIELD_READY
    : hasMaps
      ? Application.FIELD_MAPS_READY
      : Application.FIELD_NOT_READY
  const left = end - Date.now()
  const tellEnd = (text: string) => ({ state, detail: filled(text, { date: dateText(end, 'date') }) })
  if (left <= 0) return tellEnd(Application.CERTIFICATE_ENDED)
  if (isReady && left < certificateNotice) return tellEnd(Application.CERTIFICATE_ENDS)
  if (isReady) return { state, isComplete: true }
  if (fault === 'full') return { state, detail: Application.FIELD_NO_ROOM }
  if (fault === 'untrusted') return { state, detail: Application.FIELD_UNTRUSTED }
  if (fault === 'broken') return { state, detail: Application.FIELD_NO_NETWORK }
  return { state, detail: `${Application.FIELD_FETCHING} ${Math.floor(share * 100)} %` }
}
