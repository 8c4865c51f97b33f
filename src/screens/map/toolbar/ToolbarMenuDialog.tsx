import { useEffect, useState } from 'react'
import { MenuDialog } from '@/components'
import type { ToolbarMenuItem } from './FunctionModule'
import type { ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** A column over the map from which the parameter to change is chosen. */
export function ToolbarMenuDialog({ state }: { state: ToolbarState }) {
  const { type, themeType, selectKey } = state
  const [items, setItems] = useState<readonly ToolbarMenuItem[]>()
  useEffect(() => {
    let wanted = true
    void ToolbarDispatcher.getMenuDialogData(type, themeType).then((found) => wanted && setItems(found))
    return () => {
      wanted = false
    }
  }, [type, themeType])
  return items && <MenuDialog data={items} selectKey={selectKey} autoSelect />
}
