/*
 * Shows the engine's parking view and stores each photo it reports in the dataset the page was
 * opened for. The view takes the pictures by itself: there is no shutter here, only a listener
 * that passes every path on to storeMedia. A fault reported by the view brings up a notice whose
 * retry starts the engine again.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { OIllegallyParkView, OVIllegallyParkView, type SightFault } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { useBlackEdges } from '@/components/useBlackEdges'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { GLOBAL } from '@/utils/GLOBAL'
import { CameraNotice } from '../media/CameraNotice'
import { type MediaTarget, storeMedia } from '../media/storeMedia'
import { useUpright } from './useUpright'

/** Photographs vehicles that stand where they may not, and puts each photo on the map. */
export function IllegallyParkView({ datasourceAlias, datasetName }: MediaTarget) {
  const [fault, setFault] = useState<SightFault>()
  // The listener is set once and would otherwise need renewing with every change of the props. It
  // stores into the dataset given at the first render.
  const target = useRef({ datasourceAlias, datasetName })

  useUpright()
  useBlackEdges()
  useEffect(() => {
    // Each path is stored on its own, and the listener doesn't wait for one to finish before it
    // takes the next.
    const captures = OIllegallyParkView.setIllegallyParkListener({
      callback: (path) => void storeMedia(target.current, [path]),
    })
    // Without this the listener would outlive the page and go on storing photos after the user has
    // left.
    return () => captures.remove()
  }, [])

  const { Map_Main_Menu, Application } = words()
  return (
    <Container
      style={styles.page}
      showFullInMap
      initWithLoading={false}
      // The picture itself leaves room for a header.
      headerProps={{ title: Map_Main_Menu.MAP_AR_AI_ASSISTANT_VIOLATION_COLLECT, type: 'fix' }}
    >
      <View style={styles.stage}>
        <OVIllegallyParkView language={GLOBAL.language} onFault={setFault} />
        {fault && <CameraNotice fault={fault} onRetry={() => void OIllegallyParkView.onStart()} />}
      </View>
      <Text style={styles.hint}>{Application.PARKING_FRAME}</Text>
    </Container>
  )
}

const styles = StyleSheet.create({
  page: { backgroundColor: '#000000' },
  stage: { flex: 1 },
  hint: {
    width: '100%',
    maxWidth: 560,
    marginHorizontal: 'auto',
    padding: 16,
    fontSize: letters(15),
    lineHeight: letters(22),
    textAlign: 'center',
    color: '#FFFFFF',
  },
})
