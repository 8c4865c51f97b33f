/**
 * Codes for image formats; JPG_PNG has its own, 147.
 */
export const ImageFormatType = { NONE: 0, BMP: 121, PNG: 123, JPG: 122, GIF: 124, JPG_PNG: 147 } as const
