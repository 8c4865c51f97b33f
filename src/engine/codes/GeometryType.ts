/** Kinds of geometry in selection events: plain ones have the code of their kind of dataset. */
export const GeometryType = {
  GEOPOINT: 1,
  GEOLINE: 3,
  GEOREGION: 5,
  GEOTEXT: 7,
  /** A plot symbol. */
  GEOGRAPHICOBJECT: 3000,
} as const

export type GeometryKind = (typeof GeometryType)[keyof typeof GeometryType]
