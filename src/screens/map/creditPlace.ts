import type { TextStyle } from 'react-native'
import { isAcross, type useDevice } from '@/components/useDevice'
import { barWidth } from './MapToolbar'

/** Half of the row of functions, with a gap. */
const halfRow = 230
/** A narrower window leaves no room beside that row. */
const roomy = 1200

/** Where the providers of online maps can be read: beside the functions or above them, and beside an open tool. */
export function creditPlace(device: ReturnType<typeof useDevice>, tool: number): TextStyle {
  // Whoever draws or collects may touch the map everywhere.
  const touch: TextStyle = tool ? { pointerEvents: 'none' } : {}
  if (!isAcross(device)) return { ...touch, bottom: Math.max(60, tool) + 8 }
  const right = Math.max(barWidth(), tool) + 8
  // A tool takes the place of the functions.
  if (tool) return { ...touch, right, bottom: 8 }
  if (device.width < roomy) return { right, bottom: 84 }
  return { right, bottom: 8, maxWidth: (device.width - barWidth()) / 2 - halfRow }
}
