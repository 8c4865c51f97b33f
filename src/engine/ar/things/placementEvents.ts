import type { ThingKind } from './types'

/** The event for each kind and what happened: "ON_AR_IMAGE_TAP". */
export const placementEvent = (kind: ThingKind, what: 'TAP' | 'ADD' | 'MODIFY') =>
  `ON_AR_${kind === 'web' ? 'WEBVIEW' : kind.toUpperCase()}_${what}`

/** A tap was to place, move or remove something, and couldn't: with the error. */
export const placementFault = 'placementFault'
