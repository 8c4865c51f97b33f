import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { PositionError } from '@/platform/position'
import { Toast } from '@/utils/toast'

/** Brings the map to where the device is, or says why it can't. */
export async function locate(): Promise<void> {
  try {
    if ((await OMap.moveToCurrent()) === false) Toast.show(words().Prompt.OUT_OF_MAP_BOUNDS)
  } catch (error) {
    tellNoPosition(error)
  }
}

/** Says why nobody knows where the device is. */
export function tellNoPosition(error: unknown): void {
  const { OPEN_LOCATION, LOCATION_ERROR } = words().Prompt
  console.warn(`There is no position: ${error}`)
  Toast.show((error as PositionError).code === 'denied' ? OPEN_LOCATION : LOCATION_ERROR)
}
