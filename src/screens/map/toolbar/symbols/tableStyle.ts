import type { ComponentProps } from 'react'
import type { OVSymbolTable } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { hasLargeLetters, letters } from '@/platform/letters'
import { colorRgba } from '@/utils/dataUtil'

type SymbolTableStyle = NonNullable<ComponentProps<typeof OVSymbolTable>['tableStyle']>
type Channels = SymbolTableStyle['textColor']

/** How symbols to choose from are laid out, "count" in a row where letters have their usual size. */
export const tableStyle = (count: number): SymbolTableStyle => ({
  orientation: 1,
  // Larger ones would break "Triangulation" on a phone.
  textSize: Math.min(16, letters(12)),
  lineSpacing: 18,
  imageSize: 44,
  count: hasLargeLetters ? count - 1 : count,
  legendBackgroundColor: colorRgba(look.surface) as Channels,
  textColor: colorRgba(look.ink) as Channels,
})
