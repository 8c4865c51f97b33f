import { scaleSize, screen, setSpText } from '@/utils/screen'

/** Read where a view is drawn: the window of a browser changes its size while the application runs. */
export const size = {
  screen: {
    get width() {
      return screen.getScreenWidth()
    },
    get height() {
      return screen.getScreenHeight()
    },
    get statusBarHeight() {
      return screen.getIphonePaddingTop()
    },
  },
  fontSize: {
    get fontSizeXXXl() {
      return setSpText(30)
    },
    get fontSizeXXl() {
      return setSpText(28)
    },
    get fontSizeXl() {
      return setSpText(26)
    },
    get fontSizeLg() {
      return setSpText(24)
    },
    get fontSizeMd() {
      return setSpText(22)
    },
    get fontSizeSm() {
      return setSpText(20)
    },
    get fontSizeXs() {
      return setSpText(18)
    },
  },
  imageSize: {
    get small() {
      return scaleSize(30)
    },
    get middle() {
      return scaleSize(44)
    },
    get large() {
      return scaleSize(52)
    },
  },
  layoutSize: { horizonWidth: 15, verticalHeight: 15 },
}
