/** How a registration moves data. Stored files and callers hold these numbers. */
export const TransformationMode = {
  RECTANGLE: 0,
  LINE: 1,
  QUADRATIC: 2,
  OFFSET: 4,
} as const

export type TransformationKind = (typeof TransformationMode)[keyof typeof TransformationMode]
