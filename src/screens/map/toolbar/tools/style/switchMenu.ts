import { Const } from '@/constants/Const'
import { GLOBAL } from '@/utils/GLOBAL'
import type { MenuCallbacks } from '../../FunctionModule'

/** Opens the menu over the map or closes it. It takes turns with the slider, or with the box of the toolbar. */
export async function switchMenu(hasSlider: boolean, { showBox, setData }: MenuCallbacks): Promise<void> {
  const isOpen = GLOBAL.toolBox?.state.showMenuDialog ?? false
  if (hasSlider) return setData({ isFullScreen: true, showMenuDialog: !isOpen, isTouchProgress: isOpen })
  showBox()
  if (!isOpen) await new Promise((resolve) => setTimeout(resolve, Const.ANIMATED_DURATION_2))
  // The tool may have ended while its box folded.
  if (GLOBAL.toolBox?.state.isShow)
    setData({ isFullScreen: !isOpen, showMenuDialog: !isOpen, isTouchProgress: false })
}
