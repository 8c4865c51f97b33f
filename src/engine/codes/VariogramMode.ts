/** How values grow apart with the distance between them. */
export const VariogramMode = { SPHERICAL: 1, EXPONENTIAL: 2, GAUSSIAN: 3 } as const
