/*
 * Fetches the device's current location and writes it into a coordinate panel, with a loading
 * cover on the page meanwhile. A failure is told to the user and not passed on, so callers needn't
 * catch it.
 */
import { OMap } from '@/bridge/EngineBridge'
import type { ContainerHandle } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { tellNoPosition } from '../map/locate'
import type { CoordinateInputHandle } from '../navigation/CoordinateInputView'

/** Writes into the panel where the device is, or says why nobody knows. */
export async function fillInPosition(
  panel: CoordinateInputHandle | null,
  frame: ContainerHandle | null,
): Promise<void> {
  const { Profile } = words()
  frame?.setLoading(true, Profile.MAP_AR_DATUM_AUTO_LOCATIONING)
  try {
    const { longitude, latitude } = await OMap.getCurrentLocation()
    // Only a successful reading touches the panel; after a failure the typed values remain.
    panel?.updateLatitudeAndLongitude({ x: longitude, y: latitude })
    Toast.show(Profile.MAP_AR_DATUM_AUTO_LOCATION_SUCCEED)
  } catch (error) {
    tellNoPosition(error)
  } finally {
    frame?.setLoading(false)
  }
}
