import { FieldType, readableNumber } from '@/bridge/EngineBridge'
import type { TableCell } from '../attributePages'

type Cell = Pick<TableCell, 'value' | 'fieldInfo'>

/** What a cell holds, with all decimals: its editing begins with that. */
export function cellText({ value, fieldInfo }: Cell): string {
  const text = String(value ?? '')
  if (fieldInfo?.type !== FieldType.DATETIME) return text
  return text.replace(/^(\S+)T(\d\d:\d\d:\d\d)(\.000)?Z$/, '$1 $2')
}

/** What a cell shows. */
export const shownText = (cell: Cell): string =>
  typeof cell.value === 'number' ? readableNumber(cell.value) : cellText(cell)
