/**
 * Codes for kinds of 3D layer, counted from 0.
 */
export const Layer3DType = { DATASET: 0, IMAGE: 1, TERRAIN: 2, MODEL: 3, KML: 4 } as const
