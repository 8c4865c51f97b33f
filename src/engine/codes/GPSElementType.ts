/** Kinds of element that a walk with the device's position makes. */
export const GPSElementType = { POINT: 1, LINE: 2, POLYGON: 3 } as const
