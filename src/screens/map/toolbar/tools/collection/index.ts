import { getThemeAssets } from '@/assets'
import { words } from '@/components/words'
import { ConstToolType } from '@/constants/ConstToolType'
import { store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule } from '../../FunctionModule'
import { collectorBar, methodList } from './bars'
import { boxSize } from './boxSize'
import { collectionAction } from './collectionAction'

/** Collects points, lines and regions by position or by finger. Its second kind leads to the collection templates. */
export function collectionModule(type: string = ConstToolType.COLLECTION): FunctionModule {
  const { functionBar } = getThemeAssets()
  const isTemplate = type === ConstToolType.MAP_TEMPLATE_CREATE
  return new FunctionModule({
    type,
    image: isTemplate ? functionBar.icon_tool_template : functionBar.icon_tool_collection,
    getData: (code) => (typeof code === 'number' ? collectorBar(code) : methodList(code)),
    getToolbarSize: boxSize,
    actions: collectionAction,
    action() {
      if (!isTemplate) return collectionAction.openTemplate()
      if (!store.getState().map.currentMap.path) return Toast.show(words().Template.TEMPLATE_ERROR)
      NavigationService.navigate('TemplateManager')
    },
  })
}
