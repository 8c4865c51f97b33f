/*
 * Turns a package's download into a text and a busy flag for its tile. The progress in the store
 * goes first; only without one does it matter whether the archive is on the device.
 */
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { useStore } from '@/store'
import { isOnDevice, type Package } from './packages'

/** How far a package is, in the user's words. */
export function usePackageState(item: Package) {
  const progress = useStore(({ online }) => online.down.find(({ id }) => id === item.id)?.progress)
  const isOnItsWay = progress !== undefined
  // `isOnItsWay` is among the dependencies so that the device is asked again once a download has
  // ended.
  const [isHere] = useRead(
    async () => !isOnItsWay && isOnDevice(item),
    [item, isOnItsWay],
    quietly('Nobody knows what was fetched'),
  )
  const { DOWNLOAD, DOWNLOAD_SUCCESSFULLY, UNZIPPING } = words().Prompt
  const state = isHere ? DOWNLOAD_SUCCESSFULLY : DOWNLOAD
  // At 100 the text speaks of unpacking, below that it is a percentage such as "40%".
  return { isOnItsWay, state: isOnItsWay ? (progress === 100 ? UNZIPPING : `${progress}%`) : state }
}
