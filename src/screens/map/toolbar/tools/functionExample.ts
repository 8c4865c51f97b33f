import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { Toast } from '@/utils/toast'
import { FunctionModule } from '../FunctionModule'
import { ToolbarDispatcher } from '../ToolbarDispatcher'

/** How long the map may take to arrive, in ms. */
const journey = 2000

/** The smallest tool there is, to begin one's own from. Add it to a map module, and it has its button. */
export const functionExample = () => {
  const image = getPublicAssets().common.icon_location
  return new FunctionModule({
    type: 'FunctionExample',
    image,
    getData: () => ({ data: [{ key: 'OPEN', title: 'Location', image, action: tellPlace }] }),
    action() {
      return this.open()
    },
  })
}

/** Brings the map to where the device is and says where that is. */
async function tellPlace(): Promise<void> {
  const moving = OMap.moveToCurrent()
  await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
  await moving
  await new Promise((resolve) => setTimeout(resolve, journey))
  const { longitude, latitude } = await OMap.getCurrentLocation()
  Toast.show(`当前位置(${longitude},${latitude})`, { duration: 3500 })
}
