import { useEffect, useState } from 'react'
import { type FileAddress, fileAddress } from '@/platform/files/fileAddress'

export interface LoadedAddress {
  /** Missing until the file is found. */
  address?: string
  /** There is no such file. */
  isMissing: boolean
}

const isOutside = (uri: string) => /^(https?|blob|data):/i.test(uri)

/** An address by which pictures and videos can load a file of the device. Addresses of the web stay as they are. */
export function useFileAddress(uri: string): LoadedAddress {
  const [loaded, setLoaded] = useState<LoadedAddress & { of?: string }>({ isMissing: false })
  useEffect(() => {
    if (uri === '' || isOutside(uri)) return
    let file: FileAddress | undefined
    let isWanted = true
    fileAddress(uri).then(
      (found) => {
        if (!isWanted) return found.release()
        file = found
        setLoaded({ of: uri, address: found.address, isMissing: false })
      },
      () => isWanted && setLoaded({ of: uri, isMissing: true }),
    )
    return () => {
      isWanted = false
      file?.release()
    }
  }, [uri])
  if (isOutside(uri)) return { address: uri, isMissing: false }
  return loaded.of === uri ? loaded : { isMissing: false }
}
