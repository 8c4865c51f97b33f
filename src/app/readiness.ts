import { useSyncExternalStore } from 'react'
import { words } from '@/language'
import { installation } from '@/platform/installation'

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
  const { Application } = words()
  if (!installation.isPossible() || (hasMaps && share === 0 && !fault)) return undefined
  if (hasMaps && share === 1) return { state: Application.FIELD_READY, isComplete: true }
  const state = hasMaps ? Application.FIELD_MAPS_READY : Application.FIELD_NOT_READY
  if (fault === 'full') return { state, detail: Application.FIELD_NO_ROOM }
  if (fault === 'untrusted') return { state, detail: Application.FIELD_UNTRUSTED }
  if (fault === 'broken') return { state, detail: Application.FIELD_NO_NETWORK }
  return { state, detail: `${Application.FIELD_FETCHING} ${Math.floor(share * 100)} %` }
}
