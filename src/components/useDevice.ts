import { useSyncExternalStore } from 'react'
import { orientation } from '@/platform/orientation'
import type { DeviceRecord } from '@/store/slices/device'
import { screen } from '@/utils/screen'

let latest: DeviceRecord = { orientation: '', width: 0, height: 0 }

function current(): DeviceRecord {
  const now = {
    orientation: orientation.currentSide(),
    width: screen.getScreenWidth(),
    height: screen.getScreenHeight(),
  }
  const isSame =
    now.orientation === latest.orientation && now.width === latest.width && now.height === latest.height
  if (!isSame) latest = now
  return latest
}

function subscribe(listener: () => void) {
  const endTurns = orientation.onChange(listener)
  addEventListener('resize', listener)
  return () => {
    endTurns()
    removeEventListener('resize', listener)
  }
}

/** How the device is held and the size of the window, at this moment. The view is drawn again when they change. */
export const useDevice = () => useSyncExternalStore(subscribe, current)

export const isAcross = (device: DeviceRecord) => device.orientation.startsWith('LANDSCAPE')
