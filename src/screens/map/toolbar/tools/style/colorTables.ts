import { OCartography } from '@/bridge/EngineBridge'
import { colors } from '@/constants/colors'
import type { ColorItem, ToolCode } from '../../FunctionModule'

interface ColorTable {
  data: readonly ColorItem[]
  set(color: string, layer: string): Promise<unknown>
}

const colorsWithNull = [{ key: 'NULL', text: 'NULL' }, ...colors]

/** The colours that each tool offers, and what they are given to. Lines and fills may do without one. */
export const colorTables: Partial<Record<ToolCode, ColorTable>> = {
  POINTCOLOR_SET: { data: colors, set: OCartography.setMarkerColor },
  TEXTCOLOR_SET: { data: colors, set: OCartography.setTextColorOfLayer },
  LINECOLOR_SET: { data: colorsWithNull, set: OCartography.setLineColor },
  REGIONBEFORECOLOR_SET: { data: colorsWithNull, set: OCartography.setFillForeColor },
  REGIONAFTERCOLOR_SET: { data: colorsWithNull, set: OCartography.setFillBackColor },
  REGIONBORDERCOLOR_SET: { data: colorsWithNull, set: OCartography.setFillBorderColor },
}
