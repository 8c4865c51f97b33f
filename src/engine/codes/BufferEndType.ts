/**
 * Codes for how a buffer ends: round or flat.
 */
export const BufferEndType = { ROUND: 1, FLAT: 2 } as const
