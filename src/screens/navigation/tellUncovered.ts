import { OMap } from '@/bridge/EngineBridge'
import { isMeant } from '@/components/isMeant'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

/** No data on this device reach both ends of a route. Whoever only lacks a network is led to where one is built. */
export async function tellUncovered(): Promise<void> {
  const { Application, Prompt } = words()
  const [, networks] = await OMap.getAllNavData()
  const hasOnlyRoads = networks.data.length === 0 && (await OMap.getAllLineDatasets()).length > 0
  if (!hasOnlyRoads) return Toast.show(Application.NO_ROAD_DATA)
  const isWanted = isMeant(Application.NO_NETWORK_YET, Prompt.CONFIRM, Prompt.CANCEL)
  // The search is over, whenever the question is answered.
  void isWanted.then((yes) => yes && NavigationService.navigate('CreateNavDataPage'))
}
