/** Buttons in the header of the map screens. */
export const MapHeaderButton = {
  Audio: 'audio',
  Undo: 'undo',
  Search: 'search',
  Share: 'share',
} as const

export type MapHeaderButton = (typeof MapHeaderButton)[keyof typeof MapHeaderButton]
