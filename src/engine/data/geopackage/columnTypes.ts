/*
 * Translates between kinds of field and the column declarations of a table, in both directions.
 * Writing looks the kind up in `declared`; reading tries `foreign` first, then searches `declared`
 * backwards, and takes an unknown word as text.
 */
import { type FieldKind, FieldType } from '../../codes/FieldType'

/** How each kind of field is declared in a table, so that other programs see the same kind. */
const declared: Record<FieldKind, string> = {
  [FieldType.BOOLEAN]: 'BOOLEAN',
  [FieldType.BYTE]: 'TINYINT',
  [FieldType.INT16]: 'SMALLINT',
  [FieldType.INT32]: 'MEDIUMINT',
  [FieldType.SINGLE]: 'FLOAT',
  [FieldType.DOUBLE]: 'DOUBLE',
  [FieldType.TEXT]: 'TEXT',
  [FieldType.LONGBINARY]: 'BLOB',
  [FieldType.INT64]: 'INTEGER',
  [FieldType.CHAR]: 'TEXT',
  [FieldType.DATETIME]: 'DATETIME',
  [FieldType.WTEXT]: 'TEXT',
}

/** Declarations that other programs use besides. */
const foreign: Record<string, FieldKind> = {
  INT: FieldType.INT64,
  REAL: FieldType.DOUBLE,
  DATE: FieldType.DATETIME,
  TEXT: FieldType.TEXT,
}

export function columnType(type: FieldKind, length: number): string {
  const name = declared[type]
  return length > 0 && (name === 'TEXT' || name === 'BLOB') ? `${name}(${Math.floor(length)})` : name
}

export function fieldTypeOf(declaration: string): { type: FieldKind; length: number } {
  // "varchar(20)" gives VARCHAR and 20, "double precision" gives DOUBLE and 0: words between the
  // first one and the bracket are skipped.
  const [, name = '', length = '0'] = /^\s*(\w*)[^(]*(?:\((\d+))?/.exec(declaration.toUpperCase()) ?? []
  const own = Object.entries(declared).find(([, column]) => column === name)
  // Three kinds are declared as TEXT, so `foreign` has to settle that name first: CHAR and WTEXT
  // come back as TEXT.
  const type = foreign[name] ?? (own ? (Number(own[0]) as FieldKind) : FieldType.TEXT)
  return { type, length: Number(length) }
}
