/*
 * Registers the road tool with the toolbar: tapping it only opens the dialog that asks where the
 * roads are, while `roadBars` supplies the bars and `roadAction.close` decides what closing means.
 */
import { getThemeAssets } from '@/assets'
import { GLOBAL } from '@/utils/GLOBAL'
import { FunctionModule } from '../../FunctionModule'
import { boxSize } from '../collection/boxSize'
import { roadAction } from './roadAction'
import { roadBars } from './roadBars'

/** Collects roads by position and by finger. */
export const incrementModule = () =>
  new FunctionModule({
    type: 'MAP_INCREAMENT',
    image: getThemeAssets().functionBar.icon_tool_collection,
    getData: roadBars,
    getToolbarSize: boxSize,
    actions: { close: roadAction.close },
    action: () => GLOBAL.IncrementRoadDialog?.setVisible(true),
  })
