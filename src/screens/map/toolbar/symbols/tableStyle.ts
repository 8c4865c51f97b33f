import type { ComponentProps } from 'react'
import type { OVSymbolTable } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { colorRgba } from '@/utils/dataUtil'

type SymbolTableStyle = NonNullable<ComponentProps<typeof OVSymbolTable>['tableStyle']>
type Channels = SymbolTableStyle['textColor']

/** How symbols to choose from are laid out. */
export const tableStyle = (count: number): SymbolTableStyle => ({
  orientation: 1,
  textSize: 12,
  lineSpacing: 18,
  imageSize: 44,
  count,
  legendBackgroundColor: colorRgba(look.surface) as Channels,
  textColor: colorRgba(look.ink) as Channels,
})
