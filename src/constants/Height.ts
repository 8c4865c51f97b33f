/*
 * Each height is a getter that calls scaleSize anew, so a value copied into a constant stays as it
 * was when the window changes.
 */
import { scaleSize } from '@/utils/screen'

/** Standard heights of rows, lists and bars. They follow the size of the window. */
export const Height = {
  get TABLE_ROW_HEIGHT_1() {
    return scaleSize(80)
  },
  get TABLE_ROW_HEIGHT_2() {
    return scaleSize(88)
  },
  get TABLE_ROW_HEIGHT_3() {
    return scaleSize(100)
  },
  get TABLE_ROW_HEIGHT_4() {
    return scaleSize(120)
  },
  get TABLE_ROW_HEIGHT_5() {
    return scaleSize(160)
  },
  // Six rows of TABLE_ROW_HEIGHT_2, scaled first and then multiplied.
  get LIST_HEIGHT_P() {
    return 6 * scaleSize(88)
  },
  get LIST_HEIGHT_L() {
    return 6 * scaleSize(88)
  },
  get COLOR_TABLE_HEIGHT_P() {
    return scaleSize(400)
  },
  get COLOR_TABLE_HEIGHT_L() {
    return scaleSize(250)
  },
  get TOOLBAR_BUTTONS() {
    return scaleSize(96)
  },
  get PICKER_HEIGHT() {
    return 3 * scaleSize(80)
  },
}
