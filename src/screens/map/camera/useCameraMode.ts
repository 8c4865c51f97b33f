import { useEffect, useState } from 'react'
import { orientation } from '@/platform/orientation'
import { GLOBAL } from '@/utils/GLOBAL'
import { cameraHere } from './cameraHere'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The camera's picture is in place of the map, or will be when it opens. */
    showAIDetect?: boolean
  }
}

export interface CameraModeState {
  /** The camera's picture is in place of the map. */
  isOn: boolean
  /** Its camera is free for others: another page is in front, or about to open. */
  isLent: boolean
  switchAr(on?: boolean): Promise<void>
  removeAIDetect(gone: boolean): void
}

/** Whether a map gives way to the camera's picture. There is one camera: whatever covers the map may have it. */
export function useCameraMode(isPossible: boolean, isCovered: boolean): CameraModeState {
  const [isOn, setOn] = useState(() => isPossible && GLOBAL.showAIDetect !== false)
  const [isGone, setGone] = useState(false)
  const isLent = isGone || isCovered

  useEffect(() => {
    if (!isCovered) setGone(false)
  }, [isCovered])
  useEffect(() => {
    GLOBAL.showAIDetect = isOn
    return () => {
      GLOBAL.showAIDetect = undefined
    }
  }, [isOn])
  // Whichever way the map or the picture is left, the device turns again.
  useEffect(() => {
    if (!isOn || isLent) return
    void orientation.lock('PORTRAIT')
    return () => orientation.unlock()
  }, [isOn, isLent])

  return {
    isOn,
    isLent,
    async switchAr(on = !isOn) {
      if (!isPossible || (on && !(await cameraHere()))) return
      setGone(false)
      setOn(on)
    },
    removeAIDetect: setGone,
  }
}
