/*
 * Puts together the toolbar module for plot symbols: plotBar fills the bar, plotAction handles
 * what is done in it, and a tap on the tool leads to the choice of symbols.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { mapDressed } from '../../../dressMap'
import { FunctionModule } from '../../FunctionModule'
import { boxSize } from '../collection/boxSize'
import { plotAction } from './plotAction'
import { plotBar } from './plotBar'

/** Draws plot symbols. */
export const plotModule = () =>
  new FunctionModule({
    type: ConstToolType.PLOTTING,
    image: getThemeAssets().functionBar.icon_tool_plotting,
    getData: plotBar,
    getToolbarSize: boxSize,
    actions: plotAction,
    async action() {
      if (!GLOBAL.isInitSymbolPlotsEnd) {
        Toast.show(words().Prompt.MAP_LOADING)
        await mapDressed()
      }
      // The flag is read again after the wait; if it is still not set, no choice opens.
      if (GLOBAL.isInitSymbolPlotsEnd) await plotAction.showSymbol()
    },
  })
