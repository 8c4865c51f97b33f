import { platform } from './platform'
import { type ScreenShape, scaledSize, TABLET_WIDTH } from './screenMetrics'
import { settledSize, windowSize } from './windowSize'

/** The device, however narrow the window on it is. The layout asks `GLOBAL.isPad` instead. */
export function isTabletDevice(): boolean {
  const { width, height } = globalThis.screen ?? windowSize()
  return Math.min(width, height) >= TABLET_WIDTH
}

export const pixelRatio = () => globalThis.devicePixelRatio || 1

export const screenShape = (size = settledSize()): ScreenShape => ({
  ...size,
  pixelRatio: pixelRatio(),
  os: platform.os,
  isTabletDevice: isTabletDevice(),
})

/** Design units to whole layout units, by the size of the window at this moment. */
export const scaleSize = (n: number) => scaledSize(n, screenShape())
