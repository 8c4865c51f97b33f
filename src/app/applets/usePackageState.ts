import { useEffect, useState } from 'react'
import { words } from '@/language'
import { useStore } from '@/store'
import { isOnDevice, type Package } from './packages'

/** How far a package is, in the user's words. */
export function usePackageState(item: Package) {
  const progress = useStore(({ online }) => online.down.find(({ id }) => id === item.id)?.progress)
  const isOnItsWay = progress !== undefined
  const [isHere, setHere] = useState(false)
  useEffect(() => {
    if (!isOnItsWay) void isOnDevice(item).then(setHere)
  }, [item, isOnItsWay])
  const { DOWNLOAD, DOWNLOAD_SUCCESSFULLY, UNZIPPING } = words().Prompt
  const state = isHere ? DOWNLOAD_SUCCESSFULLY : DOWNLOAD
  return { isOnItsWay, state: isOnItsWay ? (progress === 100 ? UNZIPPING : `${progress}%`) : state }
}
