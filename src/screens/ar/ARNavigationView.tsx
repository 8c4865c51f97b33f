import { useEffect, useRef } from 'react'
import {
  type ArState,
  OARNavigationView,
  OVARNavigationView,
  OVDynamicArrowView,
} from '@/bridge/EngineBridge'
import { SimpleDialog, type SimpleDialogHandle } from '@/components/Dialog/SimpleDialog'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellNoPosition } from '../map/locate'
import { ArPage } from './ArPage'

interface ARNavigationViewProps {
  /** Where the device stands inside a building. Absent: one is led outdoors, by the position. */
  point?: { x: number; y: number }
  floorID?: string
}

/** Leads along the way that was found last, by a line on the ground of the camera's picture. */
export function ARNavigationView({ point, floorID }: ARNavigationViewProps) {
  const dialog = useRef<SimpleDialogHandle>(null)
  /** The engine learns where the device stands. */
  const placing = useRef<Promise<unknown>>(undefined)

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

  const hear = ({ kind, hasCompass }: ArState) => {
    if (!kind) return
    // Known before its user looks south: they soon turn away again. Inside, a later session knows how far one has come.
    if (!point) placing.current = OARNavigationView.getPosition()
    else placing.current ??= OARNavigationView.setPosition(point.x, point.y)
    // Whoever waits for it says why it failed.
    placing.current.catch(() => {})
    if (hasCompass) void lead()
  }
  async function lead() {
    try {
      await placing.current
      await (point ? OARNavigationView.getNavPath(1, floorID) : OARNavigationView.getNavPath(0))
    } catch (error) {
      if ((error as Error).name === 'PositionError') tellNoPosition(error)
      else Toast.show(words().Application.NO_WAY_YET)
    }
  }

  return (
    <ArPage
      title={words().Prompt.AR_NAVIGATION}
      view={OVARNavigationView}
      walking={!point}
      onAr={hear}
      onSouth={() => void lead()}
      back={() => NavigationService.goBack('ARNavigationView')}
    >
      <OVDynamicArrowView />
      <SimpleDialog ref={dialog} />
    </ArPage>
  )
}
