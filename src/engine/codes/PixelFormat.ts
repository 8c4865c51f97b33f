/** What a cell can hold: whole numbers of so many bits, or real ones. */
export const PixelFormat = { UBIT1: 1, UBIT16: 2, BIT32: 3, SINGLE: 4, DOUBLE: 5 } as const
