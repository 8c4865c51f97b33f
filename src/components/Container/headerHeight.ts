import { screen } from '@/utils/screen'

/** Of a page. Pages begin below the device's own bar, so there is no room for it in their headers. */
export const headerHeight = (orientation: string) =>
  screen.getHeaderHeight(orientation) - screen.getIphonePaddingTop(orientation)
