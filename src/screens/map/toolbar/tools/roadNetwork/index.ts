import { getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { routeOnMap } from '@/screens/navigation/routeOnMap'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule } from '../../FunctionModule'

/** Chooses the data in which routes are looked for. Until somebody has, the first of each kind are proposed. */
export const roadNetModule = () =>
  new FunctionModule({
    type: 'MAP_ROAD_NET_MODULE',
    image: getThemeAssets().functionBar.icon_tool_network,
    async action() {
      const data = await OMap.getAllNavData()
      const selection = routeOnMap.getNavigationDatas()
      const isOpen = selection.selectedDatasources.length + selection.selectedDatasets.length === 0
      const [indoor, outdoor] = data.map((section) => section.data.slice(0, 1))
      const proposal = isOpen && { selectedDatasources: indoor, selectedDatasets: outdoor }
      NavigationService.navigate('NavigationDataChangePage', { data, ...selection, ...proposal })
    },
  })
