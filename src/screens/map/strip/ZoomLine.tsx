import { useEffect } from 'react'
import { StyleSheet, Text } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'

/** Says how a layer comes into view that shows at other scales only: what is made meanwhile would seem to be lost. */
export function ZoomLine({ path }: { path: string }) {
  const [zoom, readAgain] = useRead(
    () => OMap.getZoomToLayer(path),
    [path],
    quietly('Nobody knows at which scales a layer shows'),
  )
  useEffect(() => {
    const subscription = OMap.addScaleChangeDelegate({ scaleViewChange: readAgain })
    return () => subscription?.remove()
  }, [])
  if (!zoom) return null
  const { ZOOM_IN_TO_SEE, ZOOM_OUT_TO_SEE } = words().Application
  return (
    <Text style={[styles.text, { fontSize: size.fontSize.fontSizeSm }]}>
      {zoom === 'in' ? ZOOM_IN_TO_SEE : ZOOM_OUT_TO_SEE}
    </Text>
  )
}

const styles = StyleSheet.create({ text: { fontWeight: '700', color: look.alarm } })
