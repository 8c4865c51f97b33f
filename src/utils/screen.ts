import { platform } from '@/platform/platform'
import { GLOBAL } from './GLOBAL'
import {
  designFactor,
  type HorizontalPadding,
  headerHeight,
  heightFor,
  IOS_TOP,
  isNotched,
  paddingBottom,
  paddingHorizontal,
  paddingTop,
  pageBesideMapWidth,
  type ScreenShape,
  scaledSize,
  scaledText,
  widthFor,
  X_BOTTOM,
  X_TOP,
} from './screenMetrics'

/** Without a window (a unit test, a worker) a tablet lying across stands in. */
const NO_WINDOW = { width: 1280, height: 800 }

let orientationOfDevice = ''
let settled = { width: 0, height: 0 }

const isTyping = () => /^(INPUT|TEXTAREA)$/.test(document.activeElement?.tagName ?? '')

function windowSize() {
  return typeof window === 'undefined' ? NO_WINDOW : { width: window.innerWidth, height: window.innerHeight }
}

/** A keyboard that slides in makes the window lower: sizes and orientation must not jump under the typing finger. */
function settledSize() {
  const size = windowSize()
  const isKeyboard = size.width === settled.width && size.height < settled.height && isTyping()
  if (!isKeyboard) settled = size
  return settled
}

const pixelRatio = () => globalThis.devicePixelRatio || 1

const shape = (size = settledSize()): ScreenShape => ({
  ...size,
  pixelRatio: pixelRatio(),
  os: platform.os,
  isPad: GLOBAL.isPad ?? Math.min(size.width, size.height) >= 600,
})

/** Design units to whole layout units, by the size of the window at this moment. */
export const scaleSize = (n: number) => scaledSize(n, shape())
/** Design units to a font size, by the size of the window at this moment. */
export const setSpText = (n: number) => scaledText(n, shape())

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
