import { FieldType } from '@/bridge/EngineBridge'
import type { TableCell } from '../attributePages'

/** What a cell shows, and what its editing begins with. */
export function cellText({ value, fieldInfo }: Pick<TableCell, 'value' | 'fieldInfo'>): string {
  const text = String(value ?? '')
  if (fieldInfo?.type !== FieldType.DATETIME) return text
  return text.replace(/^(\S+)T(\d\d:\d\d:\d\d)(\.000)?Z$/, '$1 $2')
}
