import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { FunctionModule } from '../../FunctionModule'
import { cleaningAction } from './cleaningAction'
import { cleaningBars } from './cleaningBars'

/** Cleans collected roads up. */
export const topoEditModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_TOPO_EDIT,
    image: getThemeAssets().functionBar.icon_tool_mark,
    getData: cleaningBars,
    actions: cleaningAction,
  })
