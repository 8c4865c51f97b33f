/*
 * Shows a header over the map while a point is picked, and the numbers of that point where its
 * purpose asks for them. The caller holds the ref, shows the layer with it and passes in each new
 * point. A point goes to the panel and into GLOBAL, from where a panel that mounts later takes its
 * first numbers.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Header } from '@/components'
import type { HeaderProps } from '@/components/Container/Header'
import { useBackKey } from '@/components/useBackKey'
import { GLOBAL } from '@/utils/GLOBAL'
import { type CoordinateInputHandle, CoordinateInputView } from './CoordinateInputView'
import type { PointPicking } from './plannedRoute'

interface MapSelectPointProps {
  ref?: Ref<PointPicking>
  /** Something else has the screen for now. */
  isCovered?: boolean
  /** `selectPointType`: what the point is for. A route shows no numbers, everything else does. */
  headerProps: HeaderProps & { selectPointType?: string }
}

/** Lies over the map while a point is picked on it. */
export function MapSelectPoint({ ref, isCovered, headerProps }: MapSelectPointProps) {
  const [isPicking, setShown] = useState(false)
  // Covering leaves isPicking as it is, so the layer comes back by itself when the screen is free
  // again.
  const isShown = isPicking && !isCovered
  const panel = useRef<CoordinateInputHandle>(null)
  const { selectPointType, ...header } = headerProps
  useImperativeHandle(
    ref,
    () => ({
      setVisible: setShown,
      updateLatitudeAndLongitude(point) {
        GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE = point
        // There is no panel while the layer is hidden or for a route; the point is then kept in
        // GLOBAL alone.
        panel.current?.updateLatitudeAndLongitude(point)
      },
    }),
    [],
  )
  useBackKey(isShown, () => header.backAction?.())
  if (!isShown) return null
  return (
    <View style={styles.layer}>
      <Header type="fix" {...header} />
      {selectPointType && (
        <View style={styles.panel}>
          <CoordinateInputView ref={panel} isEdit={false} />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', inset: 0, pointerEvents: 'box-none' },
  panel: { position: 'absolute', bottom: 0, left: 0, right: 0, pointerEvents: 'none' },
})
