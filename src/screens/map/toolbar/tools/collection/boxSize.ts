import { Height } from '@/constants/Height'
import type { ToolbarType } from '@/constants/ToolbarType'
import type { BoxSize, BoxSizeOptions } from '../../FunctionModule'

/** All buttons of a bar stand in one row, where a gloved finger finds them without looking twice. */
export function boxSize(
  container: ToolbarType,
  orientation: string,
  { data = [] }: BoxSizeOptions,
): BoxSize | undefined {
  if (container !== 'table' || orientation.startsWith('LANDSCAPE') || data.length === 0) return undefined
  return { height: Math.max(88, Height.TABLE_ROW_HEIGHT_4), column: data.length, row: 1 }
}
