import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { filled, words } from '@/language'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolHooks } from '../FunctionModule'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import { showMaps } from './start/mapLists'
import { switchMap } from './start/switchMap'

/** How long the map may take to arrive, in ms. */
const journey = 2000

/** The smallest tool there is, to begin one's own from. Add it to a map module, and it has its button. */
export const functionExample = () => {
  const image = getPublicAssets().common.icon_location
  const { location } = functionExampleAction
  return new FunctionModule({
    type: 'FunctionExample',
    image,
    getData: () => ({ data: [{ key: 'OPEN', title: words().Application.LOCATE, image, action: location }] }),
    actions: functionExampleAction,
    action() {
      return this.open()
    },
  })
}

/** What the tool does, and the hooks that the toolbar calls. */
export const functionExampleAction = {
  /** Brings the map to where the device is and says where that is. */
  async location(): Promise<void> {
    const moving = OMap.moveToCurrent()
    await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
    await moving
    await new Promise((resolve) => setTimeout(resolve, journey))
    const { longitude, latitude } = await OMap.getCurrentLocation()
    Toast.show(filled(words().Application.POSITION_IS, { longitude, latitude }), { duration: 3500 })
  },
  /** Offers the saved maps. A tap on one comes back as `listAction`. */
  async openMap(): Promise<void> {
    ToolbarDispatcher.getParams().showFullMap?.(true)
    await showMaps()
  },
  listAction(type, { item }) {
    if (type === ConstToolType.MAP_CHANGE) return switchMap(item, showMaps)
  },
} satisfies ToolHooks & Record<string, unknown>
