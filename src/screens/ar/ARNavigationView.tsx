import { useEffect, useRef, useState } from 'react'
import {
  type ArState,
  OARNavigationView,
  OVARNavigationView,
  OVDynamicArrowView,
} from '@/bridge/EngineBridge'
import { SimpleDialog, type SimpleDialogHandle } from '@/components/Dialog/SimpleDialog'
import { words } from '@/components/words'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { tellNoPosition } from '../map/locate'
import { ArPage } from './ArPage'

interface Params {
  /** Where the device stands inside a building. Absent: one is led outdoors, by the position. */
  point: { x: number; y: number }
  floorID: string
}

/** The engine's view needs so long, in ms, until it can be told where it is. */
const settling = 1000

/** Leads along the way that was found last, by a line on the ground of the camera's picture. */
export function ARNavigationView() {
  const { point, floorID } = usePageParams<Params>()
  const dialog = useRef<SimpleDialogHandle>(null)
  /** Sessions that the device has ended in the middle. */
  const [losses, setLosses] = useState(0)
  const isLost = useRef(false)

  useEffect(() => {
    OARNavigationView.addListener({
      onDestination() {
        dialog.current?.set({ text: words().Prompt.ARRIVE_DESTINATION })
        dialog.current?.setVisible(true)
      },
      onDeviated: () => Toast.show(words().Prompt.DEVIATE_NAV_PATH),
    })
    return OARNavigationView.removeListener
  }, [])
  useEffect(() => {
    const begin = async () => {
      // Inside, the engine knows how far one had come when the last session ended.
      if (!point) await OARNavigationView.getPosition()
      else if (losses === 0) await OARNavigationView.setPosition(point.x, point.y)
      await (point ? OARNavigationView.getNavPath(1, floorID) : OARNavigationView.getNavPath(0))
    }
    const tell = (error: Error) => {
      if (error.name === 'PositionError') tellNoPosition(error)
      else Toast.show(words().Application.NO_WAY_YET)
    }
    const timer = setTimeout(() => void begin().catch(tell), settling)
    return () => clearTimeout(timer)
  }, [point, floorID, losses])

  const hear = ({ fault }: ArState) => {
    if (!fault && isLost.current) setLosses((count) => count + 1)
    isLost.current = fault !== undefined
  }

  return (
    <ArPage
      title={words().Prompt.AR_NAVIGATION}
      view={OVARNavigationView}
      walking={!point}
      onAr={hear}
      back={() => NavigationService.goBack('ARNavigationView')}
    >
      <OVDynamicArrowView />
      <SimpleDialog ref={dialog} />
    </ArPage>
  )
}
