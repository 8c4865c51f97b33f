/** Kinds of attribute field. Stored files and callers keep these numbers. */
export const FieldType = {
  BOOLEAN: 1,
  BYTE: 2,
  INT16: 3,
  INT32: 4,
  SINGLE: 6,
  DOUBLE: 7,
  TEXT: 10,
  LONGBINARY: 11,
  INT64: 16,
  CHAR: 18,
  DATETIME: 23,
  WTEXT: 127,
} as const

export type FieldKind = (typeof FieldType)[keyof typeof FieldType]
