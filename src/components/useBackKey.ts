import { useEffect, useRef } from 'react'
import { backKey } from '@/platform/backKey'

/** Gives the device's back key to an overlay while it shows. */
export function useBackKey(isShown: boolean, close: () => void): void {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isShown) return
    return backKey.listen(() => {
      latest.current()
      return true
    })
  }, [isShown])
}
