import { useEffect } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { orientation } from '@/platform/orientation'
import { GLOBAL } from '@/utils/GLOBAL'

/** A page of the camera is held upright. A map that shows the camera's picture itself goes on like that. */
export function useUpright(): void {
  useEffect(() => {
    void OMap.setDynamicviewsetVisible(false)
    void orientation.lock('PORTRAIT')
    return () => {
      if (GLOBAL.showAIDetect) return
      void OMap.setDynamicviewsetVisible(true)
      orientation.unlock()
    }
  }, [])
}
