import { letters } from '@/platform/letters'
import { scaleSize, screen, setSpText } from '@/utils/screen'

/** What one reads in rain and sun doesn't shrink with the screen: a phone keeps the letters of a tablet. */
const readable = (n: number) => Math.max(setSpText(n), letters(13), letters(n * 0.7))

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
      return readable(30)
    },
    get fontSizeXXl() {
      return readable(28)
    },
    get fontSizeXl() {
      return readable(26)
    },
    get fontSizeLg() {
      return readable(24)
    },
    get fontSizeMd() {
      return readable(22)
    },
    get fontSizeSm() {
      return readable(20)
    },
    get fontSizeXs() {
      return readable(18)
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
