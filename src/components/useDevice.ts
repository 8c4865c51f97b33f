import { useSyncExternalStore } from 'react'
import { orientation } from '@/platform/orientation'
import type { DeviceRecord } from '@/store/slices/device'
import { screen } from '@/utils/screen'

let latest: DeviceRecord = { orientation: '', width: 0, height: 0 }

let measured = { of: '', width: 0, height: 0 }

/** What the device's own bars leave of the window, measured once for each size of it. A keyboard doesn't count. */
function pageSize() {
  const [width, height] = [screen.getScreenWidth(), screen.getScreenHeight()]
  const of = `${width} ${height}`
  if (measured.of === of) return measured
  const page = document.documentElement
  const style = getComputedStyle(page)
  const bar = (name: string) => Number.parseFloat(style.getPropertyValue(name)) || 0
  measured = {
    of,
    width: (document.getElementById('root') ?? page).clientWidth,
    height: height - bar('--covered-top') - bar('--bar-below'),
  }
  return measured
}

function current(): DeviceRecord {
  const { width, height } = pageSize()
  const now = { orientation: orientation.currentSide(), width, height }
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

/** How the device is held and how large its pages are, at this moment. The view is drawn again when they change. */
export const useDevice = () => useSyncExternalStore(subscribe, current)

export const isAcross = (device: DeviceRecord) => device.orientation.startsWith('LANDSCAPE')

/** A small phone, upright: what others have side by side needs more room there. */
export const isSmallPhone = ({ width }: DeviceRecord) => width < 360
