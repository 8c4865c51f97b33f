import type { ToolbarVisibleParams } from '@/screens/map/toolbar/ToolBarShell'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** Leads from a page beside the map to a tool on it. The tool finds `notes` in its data. */
export async function openMapTool(type: string, notes: object, options: ToolbarVisibleParams): Promise<void> {
  await ToolbarDispatcher.setToolBarData(type)
  ToolbarDispatcher.addData(notes)
  // The map learns it before it comes to the front: there it brings back what other pages have hidden.
  GLOBAL.toolBox?.showFullMap()
  NavigationService.navigate('MapView')
  await GLOBAL.toolBox?.setVisible(true, type, options)
}
