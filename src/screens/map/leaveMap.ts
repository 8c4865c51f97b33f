import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { closeMap, setCurrentAttribute, setMap2Dto3D, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'

interface MapScreen {
  isExample: boolean
  setLoading(visible: boolean, text?: string): void
}

/** How long "Closing" can be read, in ms. */
const farewell = 1000

let isLeaving = false

/** Closes the map and its screen. A map with changes stays until the user has said what becomes of them. */
export async function leaveMap({ isExample, setLoading }: MapScreen): Promise<void> {
  if (isLeaving) return
  isLeaving = true
  try {
    await store.dispatch(setMap2Dto3D(false))
    if (!isExample && (await OMap.mapIsModified())) {
      GLOBAL.isBackHome = true
      GLOBAL.SaveMapView?.setVisible(true, setLoading, forgetSelection)
      return
    }
    setLoading(true, words().Prompt.CLOSING)
    await store.dispatch(closeMap())
    await forgetSelection()
    GLOBAL.clearMapData?.()
    GLOBAL.Type = undefined
    await new Promise((resolve) => setTimeout(resolve, farewell))
    NavigationService.goBack()
  } catch (error) {
    console.error(`The map can't be closed: ${error}`)
  } finally {
    setLoading(false)
    isLeaving = false
  }
}

async function forgetSelection(): Promise<void> {
  await OMap.removeGeometrySelectedListener()
  await store.dispatch(setCurrentAttribute())
}
