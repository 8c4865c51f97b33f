/** Lengths are layout units; `pixelRatio` is device pixels for each of them. */
export interface ScreenShape {
  width: number
  height: number
  pixelRatio: number
  os: 'ios' | 'android'
  /** Says nothing of the window, which may be as narrow as a phone. */
  isTabletDevice: boolean
}

export interface HorizontalPadding {
  paddingLeft: number
  paddingRight: number
}

export const IOS_TOP = 20
export const X_TOP = 35
export const X_BOTTOM = 35

const NOTCHED = { shorter: 375, longer: 812 }
const DESIGN_PIXELS = { shorter: 610, longer: 1080 }

/** In layout units: what is narrower is a phone, or a window as narrow as one. */
export const TABLET_WIDTH = 600

const longer = (shape: ScreenShape) => Math.max(shape.width, shape.height)
const shorter = (shape: ScreenShape) => Math.min(shape.width, shape.height)

/** The height doesn't count: on a small tablet that lies across, the bars of a browser leave less than a tablet's. */
export const hasTabletRoom = ({ width, isTabletDevice }: ScreenShape) =>
  isTabletDevice && width >= TABLET_WIDTH

export const isLandscape = (orientation: string) => orientation.startsWith('LANDSCAPE')
export const isPortrait = (orientation: string) => orientation.includes('PORTRAIT')

/** Hundredths, because whole numbers keep halves exact: 24.5 must round up, and 0.7 × 35 is a little less. */
function sizeHundredths(shape: ScreenShape): number {
  const side = longer(shape)
  if (side < 700) return 75
  if (side < 800) return 80
  if (side < 1000) return Math.round(side / 10)
  return 100
}

export const scaledSize = (n: number, shape: ScreenShape) =>
  Math.round((n * 7 * sizeHundredths(shape)) / 1000)

export const scaledText = (n: number, shape: ScreenShape) =>
  (n * (shape.os === 'ios' ? 8 : 7) * sizeHundredths(shape)) / 1000

/** Device pixels for one pixel of the design drawing. */
export const designFactor = (shape: ScreenShape) =>
  Math.min(
    (shorter(shape) * shape.pixelRatio) / DESIGN_PIXELS.shorter,
    (longer(shape) * shape.pixelRatio) / DESIGN_PIXELS.longer,
  )

export function widthFor(shape: ScreenShape, orientation = ''): number {
  if (isLandscape(orientation)) return longer(shape)
  return isPortrait(orientation) ? shorter(shape) : shape.width
}

export function heightFor(shape: ScreenShape, orientation = ''): number {
  if (isLandscape(orientation)) return shorter(shape)
  return isPortrait(orientation) ? longer(shape) : shape.height
}

export const isNotched = (shape: ScreenShape) =>
  shape.os === 'ios' &&
  !shape.isTabletDevice &&
  shorter(shape) >= NOTCHED.shorter &&
  longer(shape) >= NOTCHED.longer

export const paddingTop = (shape: ScreenShape, orientation: string) =>
  shape.os === 'ios' && isPortrait(orientation) && !isNotched(shape) ? IOS_TOP : 0

export const paddingBottom = (shape: ScreenShape, orientation: string) =>
  isNotched(shape) && isPortrait(orientation) ? X_BOTTOM : 0

export const paddingHorizontal = (shape: ScreenShape, orientation = ''): HorizontalPadding => ({
  paddingLeft: isNotched(shape) && orientation === 'LANDSCAPE-LEFT' ? X_TOP : 0,
  paddingRight: isNotched(shape) && orientation === 'LANDSCAPE-RIGHT' ? X_TOP : 0,
})

export const headerHeight = (shape: ScreenShape, orientation: string) =>
  scaledSize(isLandscape(orientation) ? 60 : 100, shape) + paddingTop(shape, orientation)

/** Across, the map stays visible beside the page; a short phone leaves the page more of the width. */
export function pageBesideMapWidth(shape: ScreenShape, orientation: string): number {
  if (!isLandscape(orientation)) return shape.width
  const isShortPhone = !hasTabletRoom(shape) && longer(shape) / shorter(shape) < 1.8
  return shape.width * (isShortPhone ? 0.6 : 0.45)
}
