import { type RefObject, useRef, useState } from 'react'
import type { ContainerHandle } from '@/components'
import { GLOBAL } from '@/utils/GLOBAL'
import { usePageFocus } from '@/utils/navigation/page'

/** Gives a map the whole screen, and brings what is around it back. */
export function useFullMap(frame: RefObject<ContainerHandle | null>) {
  const isFull = useRef(false)
  /** Another page has hidden what is around the map, so it comes back with the map. */
  const returnsWithMap = useRef(false)
  const [isCovered, setCovered] = useState(false)
  /** The same, also before it is drawn. */
  const isBehind = useRef(false)
  /** A tool or a finger has hidden what is around the map. */
  const [isAlone, setAlone] = useState(false)

  function showFullMap(full = !isFull.current) {
    // A tool may lead to another page before it ends.
    returnsWithMap.current = !full && isBehind.current
    setAlone(full)
    if (full === isFull.current || returnsWithMap.current) return
    isFull.current = full
    frame.current?.setHeaderVisible(!full)
    frame.current?.setBottomVisible(!full)
    for (const widget of [
      GLOBAL.FUNCTIONTOOLBAR,
      GLOBAL.AIFUNCTIONTOOLBAR,
      GLOBAL.mapController,
      GLOBAL.TrafficView,
      GLOBAL.ArModeIcon,
      GLOBAL.NewMessageIcon,
    ])
      widget?.setVisible(!full)
    GLOBAL.scaleView?.showFullMap(!full)
  }
  usePageFocus(
    () => {
      setCovered(false)
      isBehind.current = false
      if (returnsWithMap.current) showFullMap(false)
    },
    () => {
      setCovered(true)
      isBehind.current = true
      if (isFull.current) return
      showFullMap(true)
      returnsWithMap.current = true
      setAlone(false)
    },
  )

  return {
    showFullMap,
    /** The same as `isAlone`, for what happens later. */
    isFullMap: () => isFull.current && !returnsWithMap.current,
    isAlone,
    /** Whether what comes to the map now has to stay hidden. */
    hasWholeScreen: () => isFull.current,
    /** Another page is in front. */
    isCovered,
  }
}
