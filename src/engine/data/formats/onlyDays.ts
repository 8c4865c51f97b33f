import { FieldType } from '../../codes/FieldType'
import type { DataFile } from '../DataFile'
import { quoteName } from '../quoteName'
import type { Table } from '../Table'
import type { Field } from '../types'

/** Whether a field tells days alone: then all its moments are midnights, or as other programs keep days. */
export const holdsOnlyDays = ({ db }: DataFile, table: Table, { name, type }: Field): boolean =>
  type === FieldType.DATETIME &&
  db.value(
    `SELECT 1 FROM ${quoteName(table.name)}
     WHERE ${quoteName(name)} NOT LIKE '%T00:00:00%' AND ${quoteName(name)} NOT LIKE '____-__-__' LIMIT 1`,
  ) === undefined
