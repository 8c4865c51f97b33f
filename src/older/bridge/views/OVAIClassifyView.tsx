/*
 * Shows the live camera picture while there is a viewfinder, and an empty cover otherwise. Faults
 * of the picture go to the caller's `onFault`. A `style` from the caller is taken out and not
 * applied, so the view fills its parent.
 */
import { type ComponentProps, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { OAIClassifyView } from '@/bridge/OAIClassifyView'
import { logFailure } from '@/bridge/operations'
import { CameraPicture } from '@/bridge/views/CameraPicture'
import { useSight } from '@/bridge/views/useSight'
import type { SightFault } from '@/engine/sight/CameraWatch'

interface Properties extends ComponentProps<typeof View> {
  onFault?: (fault?: SightFault) => void
}

/** The camera's picture, to photograph what is to be recognised. */
export function OVAIClassifyView({ onFault, style: _style, ...more }: Properties) {
  const viewfinder = useSight()?.viewfinder

  // The empty list makes the cleanup run at unmount, not on each render. A failed `dispose` is
  // logged.
  useEffect(
    () => () => void OAIClassifyView.dispose().catch((error) => logFailure('OVAIClassifyView', error)),
    [],
  )
  return (
    <View {...more} style={styles.cover}>
      {viewfinder && <CameraPicture camera={viewfinder} onFault={onFault} />}
    </View>
  )
}

const styles = StyleSheet.create({ cover: { position: 'absolute', inset: 0 } })
