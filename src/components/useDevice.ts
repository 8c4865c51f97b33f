import { useSyncExternalStore } from 'react'
import { orientation } from '@/platform/orientation'
import type { DeviceRecord } from '@/store/slices/device'
import { screen } from '@/utils/screen'

let latest: DeviceRecord = { orientation: '', width: 0, height: 0 }

let measured = { at: 0, width: 0 }

/** Measured once for each width of the window: across, the device's own bars leave the pages less of it. */
function pageWidth(): number {
  const at = screen.getScreenWidth()
  if (measured.at !== at)
    measured = { at, width: (document.getElementById('root') ?? document.documentElement).clientWidth }
  return measured.width
}

function current(): DeviceRecord {
  const now = {
    orientation: orientation.currentSide(),
    width: pageWidth(),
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

/**
 * How the device is held, the width of its pages and the height of the window, at this moment. The view is drawn again when
 * they change.
 */
export const useDevice = () => useSyncExternalStore(subscribe, current)

export const isAcross = (device: DeviceRecord) => device.orientation.startsWith('LANDSCAPE')
