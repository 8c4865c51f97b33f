/** How the shape of a query lies to the objects that it finds: it touches them, lies within them, contains them. */
export const SpatialQueryMode = {
  NONE: -1,
  IDENTITY: 0,
  DISJOINT: 1,
  INTERSECT: 2,
  TOUCH: 3,
  OVERLAP: 4,
  CROSS: 5,
  WITHIN: 6,
  CONTAIN: 7,
} as const
