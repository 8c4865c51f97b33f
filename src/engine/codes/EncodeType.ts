/** How a dataset's positions are packed. */
export const EncodeType = {
  NONE: 0,
  BYTE: 1,
  INT16: 2,
  INT24: 3,
  INT32: 4,
  DCT: 8,
  SGL: 9,
  LZW: 11,
} as const
