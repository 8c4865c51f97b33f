import { OMap } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'

/** Goes on with another map once the open one is saved or given up. Whoever cancels keeps it as it is. */
export async function askToSave(next: () => unknown): Promise<void> {
  const isChanged = (await OMap.isAnyMapOpened()) && (await OMap.mapIsModified())
  if (!isChanged) return void (await next())
  GLOBAL.isBackHome = false
  GLOBAL.SaveMapView?.setVisible(true, null, next)
}
