/*
 * Ties each colour tool to the colours it offers, the engine operation that gives one to a layer,
 * and the place in a layer's style where the present one is read. The style module looks a tool up
 * by its code, so a code without an entry offers no colours and sets none.
 */
import { OCartography } from '@/bridge/EngineBridge'
import { colors, colorsWithNull } from '@/constants/colors'
import type { ColorItem, ToolCode } from '../../FunctionModule'

type Style = NonNullable<Awaited<ReturnType<typeof OCartography.getLayerStyle>>['style']>

interface ColorTable {
  data: readonly ColorItem[]
  set(color: string, layer: string): Promise<unknown>
  /** The one in use. */
  of(style: Style): string | null
}

/** The colours that each tool offers, and what they are given to. Lines and fills may do without one. */
export const colorTables: Partial<Record<ToolCode, ColorTable>> = {
  POINTCOLOR_SET: { data: colors, set: OCartography.setMarkerColor, of: ({ marker }) => marker.color },
  TEXTCOLOR_SET: { data: colors, set: OCartography.setTextColorOfLayer, of: ({ text }) => text.color },
  LINECOLOR_SET: { data: colorsWithNull, set: OCartography.setLineColor, of: ({ line }) => line.color },
  REGIONBEFORECOLOR_SET: {
    data: colorsWithNull,
    set: OCartography.setFillForeColor,
    of: ({ fill }) => fill.color,
  },
  REGIONAFTERCOLOR_SET: {
    data: colorsWithNull,
    set: OCartography.setFillBackColor,
    of: ({ fill }) => fill.back,
  },
  REGIONBORDERCOLOR_SET: {
    data: colorsWithNull,
    set: OCartography.setFillBorderColor,
    // A region's border is set by an operation on fills, but read from the line of its style.
    of: ({ line }) => line.color,
  },
}
