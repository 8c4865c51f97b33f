import { MenuDialog } from '@/components'
import { useRead } from '@/components/useRead'
import type { ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** A column over the map from which the parameter to change is chosen. */
export function ToolbarMenuDialog({ state }: { state: ToolbarState }) {
  const { type, themeType, selectKey } = state
  const [items] = useRead(() => ToolbarDispatcher.getMenuDialogData(type, themeType), [type, themeType])
  return items && <MenuDialog data={items} selectKey={selectKey} autoSelect />
}
