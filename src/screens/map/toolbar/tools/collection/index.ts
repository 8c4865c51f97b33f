/*
 * Builds two tool modules that share their buttons, box size and actions through `collecting`. One
 * opens the choice of symbols, the other leads to the template manager once the current map has a
 * path. Each spreads `collecting` among its own fields, so whatever is written after the spread
 * wins.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ModuleRecord, type ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { collectorBar, methodList } from './bars'
import { boxSize } from './boxSize'
import { collectionAction } from './collectionAction'

/** Collects points, lines and regions by position or by finger. */
export const collectionModule = () =>
  new FunctionModule({
    type: ConstToolType.COLLECTION,
    image: getThemeAssets().functionBar.icon_tool_collection,
    ...collecting,
    action: collectionAction.openTemplate,
  })

/** Leads to the templates of what is collected. Whoever chooses one collects with it. */
export const templateModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_TEMPLATE_CREATE,
    image: getThemeAssets().functionBar.icon_tool_template,
    ...collecting,
    // Has to stay below the spread, or `collecting.getData` would replace it and the share code
    // would end up in `methodList`.
    getData: (code) =>
      code === ConstToolType.MAP_SHARE ? ToolbarDispatcher.getToolBarData(code) : collecting.getData(code),
    action() {
      if (!store.getState().map.currentMap.path) return Toast.show(words().Template.TEMPLATE_ERROR)
      NavigationService.navigate('TemplateManager')
    },
  })

/**
 * Read only when a module is built, so it may stand below the functions that spread it.
 */
const collecting = {
  // A numeric code is the mode of a way, as `showBar` passes it; other codes ask for a list of
  // methods.
  getData: (code: ToolCode) => (typeof code === 'number' ? collectorBar(code) : methodList(code)),
  getToolbarSize: boxSize,
  actions: collectionAction,
} satisfies ModuleRecord
