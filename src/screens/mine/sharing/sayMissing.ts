import type { TellMissing } from '@/bridge/EngineBridge'
import { filled, words } from '@/language'
import { missingTitles } from '@/screens/map/missingTitles'

/** Puts into words what is left out of a file, because the device no longer has it. */
export const sayMissing =
  (tell?: (missing: string) => void): TellMissing =>
  (data, media) => {
    const { DATA_GONE, MEDIA_GONE } = words().Application
    if (data.length > 0) tell?.(filled(DATA_GONE, { names: missingTitles(data).join(', ') }))
    if (media > 0) tell?.(filled(MEDIA_GONE, { count: media }))
  }
