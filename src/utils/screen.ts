import { letters } from '@/platform/letters'
import {
  designFactor,
  type HorizontalPadding,
  hasTabletRoom,
  headerHeight,
  heightFor,
  IOS_TOP,
  isNotched,
  paddingBottom,
  paddingHorizontal,
  paddingTop,
  pageBesideMapWidth,
  scaledText,
  widthFor,
  X_BOTTOM,
  X_TOP,
} from '@/platform/screenMetrics'
import { pixelRatio, scaleSize, screenShape as shape } from '@/platform/screenShape'
import { settledSize, windowSize } from '@/platform/windowSize'

export { isTabletDevice, scaleSize } from '@/platform/screenShape'

let orientationOfDevice = ''

/** Whether the window has the room of a tablet, at this moment. */
export const isPad = () => hasTabletRoom(shape())

/** Design units to a font size, by the size of the window at this moment and by the browser's letters. */
export const setSpText = (n: number) => letters(scaledText(n, shape()))

export const fixedSize = (n: number) => (n * designFactor(shape())) / pixelRatio()
export const fixedText = (n: number) => Math.round(n * designFactor(shape())) / pixelRatio()

/** Device pixels to layout units: `px(1)` is the thinnest line that the screen can draw. */
export const px = (n: number) => n / pixelRatio()
const dp2px = (n: number) => Math.round(n * pixelRatio())
const px2dp = (n: number) => dp2px(n) / pixelRatio()

const getScreenWidth = (orientation?: string) => widthFor(shape(windowSize()), orientation)
const getScreenHeight = (orientation?: string) => heightFor(shape(windowSize()), orientation)

function setOrientation(orientation?: string) {
  if (orientation) orientationOfDevice = orientation
}

function getOrientation(): string {
  if (orientationOfDevice) return orientationOfDevice
  const { width, height } = settledSize()
  return height > width ? 'PORTRAIT' : 'LANDSCAPE'
}

export const getMapChildPageWith = (orientation = getOrientation()) =>
  pageBesideMapWidth(shape(), orientation)

export const screen = {
  IOS_TOP,
  X_TOP,
  X_BOTTOM,
  get deviceWidth() {
    return getScreenWidth()
  },
  get deviceHeight() {
    return getScreenHeight()
  },
  get HEADER_HEIGHT() {
    return scaleSize(100)
  },
  get HEADER_HEIGHT_LANDSCAPE() {
    return scaleSize(60)
  },
  getScreenWidth,
  getScreenHeight,
  /** A page never reaches under the system's own bars, so all of the window is safe. */
  getScreenSafeHeight: () => getScreenHeight(),
  setOrientation,
  getOrientation,
  px2dp,
  dp2px,
  getMapChildPageWith,
  isIphoneX: () => isNotched(shape()),
  getIphonePaddingTop: (orientation = getOrientation()) => paddingTop(shape(), orientation),
  getIphonePaddingBottom: (orientation = getOrientation()) => paddingBottom(shape(), orientation),
  getIphonePaddingHorizontal: (orientation?: string): HorizontalPadding =>
    paddingHorizontal(shape(), orientation),
  /** Never lower than a fingertip, which the buttons in it must take. */
  getHeaderHeight: (orientation = getOrientation()) => Math.max(44, headerHeight(shape(), orientation)),
}
