import { OMap } from '@/bridge/EngineBridge'
import { sayMissing } from './sayMissing'

/** Puts the photos and films of data into the folder of their package, and tells how many the device no longer has. */
export async function packMedia(
  from: Parameters<typeof OMap.packMedia>[0],
  folder: string,
  tell?: (missing: string) => void,
): Promise<void> {
  sayMissing(tell)([], (await OMap.packMedia(from, folder)).length)
}
