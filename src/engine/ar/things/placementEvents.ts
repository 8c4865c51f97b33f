import type { ThingKind } from './types'

const names = { image: 'IMAGE', video: 'VIDEO', web: 'WEBVIEW', text: 'TEXT' } as const satisfies Record<
  ThingKind,
  string
>

/** The event for each kind and what happened: "ON_AR_IMAGE_TAP". */
export const placementEvent = (kind: ThingKind, what: 'TAP' | 'ADD' | 'MODIFY') =>
  `ON_AR_${names[kind]}_${what}` as const
export type PlacementEvent = ReturnType<typeof placementEvent>

/** A tap was to place, move or remove something, and couldn't: with the error. */
export const placementFault = 'placementFault'
