import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

class NavigationModule extends FunctionModule {
  /** The planner is a page. The tool that was current stays it. */
  override action(): void {
    const { changeNavPathInfo } = ToolbarDispatcher.getParams()
    NavigationService.navigate('NavigationView', { changeNavPathInfo })
  }
}

/** Opens the page on which a route is planned. */
export const navigationModule = () =>
  new NavigationModule({
    type: ConstToolType.MAP_NAVIGATION_MODULE,
    image: getThemeAssets().functionBar.icon_tool_navigation,
  })
