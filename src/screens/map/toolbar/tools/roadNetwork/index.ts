import { getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { routeOnMap } from '@/screens/navigation/routeOnMap'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule } from '../../FunctionModule'

/**
 * Chooses the data in which routes are looked for. Until somebody has, those of the last route are proposed, and of a kind that
 * it didn't need the first ones.
 */
export const roadNetModule = () =>
  new FunctionModule({
    type: 'MAP_ROAD_NET_MODULE',
    image: getThemeAssets().functionBar.icon_tool_network,
    async action() {
      const data = await OMap.getAllNavData()
      const selection = routeOnMap.getNavigationDatas()
      const { selectedDatasources: buildings, selectedDatasets: networks, isAutomatic } = selection
      const isOpen = isAutomatic || buildings.length + networks.length === 0
      const [indoor, outdoor] = data.map((section) => section.data.slice(0, 1))
      const proposal = isOpen && {
        selectedDatasources: buildings.length ? buildings : indoor,
        selectedDatasets: networks.length ? networks : outdoor,
      }
      NavigationService.navigate('NavigationDataChangePage', { data, ...selection, ...proposal })
    },
  })
