import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { OMap, OVMapView } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle } from '@/components'
import { words } from '@/components/words'
import { TouchType } from '@/constants/TouchType'
import { removeBackAction, setBackAction, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { usePageFocus, usePageName, usePageParams } from '@/utils/navigation/page'
import { leaveMap } from './leaveMap'
import { MapController } from './MapController'
import { MapToolbar } from './MapToolbar'
import type { MapViewParams } from './MapViewParams'
import { mapTaps } from './mapTaps'
import { openMapData } from './openMapData'
import { ScaleView } from './ScaleView'
import { startMarks } from './startMarks'

/** The screen on which all work on a 2D map is done. */
export function MapView() {
  const given = usePageParams<MapViewParams>()
  const pageName = usePageName()
  const [params] = useState(given)
  const { type = GLOBAL.Type ?? 'LOCAL', isExample = false, mapTitle = '' } = params
  const frame = useRef<ContainerHandle>(null)
  const isFull = useRef(false)
  /** The page that covers the map has hidden the chrome, so it returns with the map. */
  const isCovered = useRef(false)
  const [isOpen, setOpen] = useState(false)

  const setLoading = (visible: boolean, text?: string) => frame.current?.setLoading(visible, text)

  function showFullMap(full = !isFull.current) {
    isFull.current = full
    frame.current?.setHeaderVisible(!full)
    frame.current?.setBottomVisible(!full)
    GLOBAL.mapController?.setVisible(!full)
    GLOBAL.scaleView?.showFullMap(!full)
  }

  async function open() {
    setLoading(true, words().Prompt.LOADING)
    try {
      const isSaved = await openMapData(params.wsData)
      await OMap.setGestureDetector(mapTaps(() => showFullMap()))
      GLOBAL.TouchType = TouchType.NORMAL
      startMarks(isSaved)
    } catch (error) {
      console.error(`The map screen can't open its map: ${error}`)
    }
    setLoading(false)
    setOpen(true)
  }

  const back = useRef(() => {})
  back.current = () => {
    if (isOpen) void leaveMap({ isExample, setLoading })
  }
  useEffect(() => {
    void store.dispatch(setBackAction({ key: pageName, action: () => back.current() }))
    return () => {
      void store.dispatch(removeBackAction({ key: pageName }))
      void OMap.deleteGestureDetector()
    }
  }, [pageName])

  usePageFocus(
    () => {
      if (isCovered.current) showFullMap(false)
      isCovered.current = false
    },
    () => {
      if (isFull.current) return
      showFullMap(true)
      isCovered.current = true
    },
  )

  return (
    <View style={styles.screen}>
      <Container
        ref={frame}
        showFullInMap
        hideInBackground={false}
        headerProps={{ title: mapTitle, type: 'fix', backAction: () => back.current() }}
        bottomBar={!isExample && <MapToolbar type={type} initIndex={0} />}
        bottomProps={{ type: 'fix' }}
      >
        <OVMapView onGetInstance={() => void open()} />
        <MapController
          ref={(controller) => {
            GLOBAL.mapController = controller
          }}
        />
        {isOpen && (
          <ScaleView
            ref={(bar) => {
              GLOBAL.scaleView = bar
            }}
          />
        )}
      </Container>
    </View>
  )
}

const styles = StyleSheet.create({ screen: { flex: 1 } })
