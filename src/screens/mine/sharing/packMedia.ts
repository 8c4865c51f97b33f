import { OMap } from '@/bridge/EngineBridge'
import { filled, words } from '@/language'

/** Puts the photos and films of data into the folder of their package, and tells how many the device no longer has. */
export async function packMedia(
  from: Parameters<typeof OMap.packMedia>[0],
  folder: string,
  tell?: (missing: string) => void,
): Promise<void> {
  const { length: count } = await OMap.packMedia(from, folder)
  if (count > 0) tell?.(filled(words().Application.MEDIA_GONE, { count }))
}
