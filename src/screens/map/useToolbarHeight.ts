import { useSyncExternalStore } from 'react'
import { GLOBAL } from '@/utils/GLOBAL'
import { edgeSize } from './toolbar/ToolbarBottomButtons'

const subscribe = (listener: () => void) => GLOBAL.toolBox?.subscribe(listener) ?? (() => {})

export function toolbarHeight(): number {
  const { isShow = false, boxHeight = 0, buttons = [] } = GLOBAL.toolBox?.state ?? {}
  return isShow ? boxHeight + (buttons.length && edgeSize()) : 0
}

/** What the open toolbar covers of the map: from below, or from the right when the device lies across. */
export const useToolbarHeight = () => useSyncExternalStore(subscribe, toolbarHeight)
