import { NavigationContext } from '@react-navigation/native'
import { useContext, useEffect, useRef } from 'react'
import { backKey } from '@/platform/backKey'

/** Gives the device's back key, and Escape, to an overlay while it shows, and no other page lies over the overlay's own. */
export function useBackKey(isShown: boolean, close: () => void): void {
  const page = useContext(NavigationContext)
  const latest = useRef({ close, page })
  latest.current = { close, page }
  useEffect(() => {
    if (!isShown) return
    return backKey.listenOverPage(() => {
      const { close, page } = latest.current
      if (page?.isFocused() === false) return false
      close()
      return true
    })
  }, [isShown])
}
