import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import type { PositionError } from '@/platform/position'
import { Toast } from '@/utils/toast'

/** Brings the map to where the device is, or says why it can't. */
export async function locate(): Promise<void> {
  const { OUT_OF_MAP_BOUNDS, OPEN_LOCATION, LOCATION_ERROR } = words().Prompt
  try {
    if ((await OMap.moveToCurrent()) === false) Toast.show(OUT_OF_MAP_BOUNDS)
  } catch (error) {
    console.warn(`There is no position: ${error}`)
    Toast.show((error as PositionError).code === 'denied' ? OPEN_LOCATION : LOCATION_ERROR)
  }
}
