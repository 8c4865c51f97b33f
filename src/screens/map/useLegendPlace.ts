import { useSyncExternalStore } from 'react'
import { headerHeight } from '@/components/Container/headerHeight'
import { isAcross, useDevice } from '@/components/useDevice'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { GLOBAL } from '@/utils/GLOBAL'
import { functionsHeight } from './FunctionToolbar'
import { barWidth } from './MapToolbar'
import { stripEnd } from './strip/stripEnd'
import { useToolbarHeight } from './useToolbarHeight'

const gap = 8
/** What the function buttons take at the right, the zoom buttons at the left, and the scale bar at the bottom. */
const functions = 92
const zoom = 76
const scaleBar = 48
const tabs = 72
/** A button in the upper left corner. */
const button = 64
/** Where the slider over the map ends. */
const slider = 116
/** On a lower screen the zoom buttons reach up to a legend at the top. */
const lowScreen = 480

const subscribe = (listener: () => void) => GLOBAL.toolBox?.subscribe(listener) ?? (() => {})
const toolbarState = () => GLOBAL.toolBox?.state

interface Place {
  top?: number
  bottom?: number
  left?: number
  right?: number
}

/**
 * Where the legend stands in a corner of the map: beside the buttons there and the open toolbar, and below what is said of
 * the work under way. It lies over work while a tool is open that hands the map to the fingers: those with a menu change
 * looks alone.
 */
export function useLegendPlace(corner: string, isUnderButton = false): { place: Place; isOverWork: boolean } {
  const device = useDevice()
  const across = isAcross(device)
  const toolbar = useSyncExternalStore(subscribe, toolbarState)
  const strip = useSyncExternalStore(stripEnd.subscribe, stripEnd.now)
  const isOpen = toolbar?.isShow === true
  const isChanging = isOpen && String(toolbar.type).includes('LEGEND')
  const isOverWork = isOpen && !toolbar.buttons.includes(ToolbarBtnType.MENU)
  const covered = useToolbarHeight()
  const header = headerHeight(device.orientation) + gap
  const top = Math.max(header, isChanging && toolbar.isTouchProgress ? slider : 0, strip && strip + gap)
  const bottom = across ? functionsHeight + gap : Math.max(covered, tabs) + scaleBar
  const right = across ? Math.max(covered, barWidth()) + gap : gap
  const places: Record<string, Place> = {
    topLeft: {
      top: top + (isUnderButton ? button : 0),
      left: isChanging || device.height > lowScreen ? gap : zoom,
    },
    topRight: { top, right: across || isChanging ? right : functions },
    leftBottom: { bottom, left: isChanging ? gap : zoom },
    rightBottom: { bottom, right },
  }
  return { place: places[corner] ?? places.topLeft!, isOverWork }
}
