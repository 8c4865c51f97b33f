/*
 * Shows the viewfinder of the shared sight session and disposes of the classify service when the
 * view goes away.
 */
import { type ComponentProps, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SightFault } from '@/engine/sight/CameraWatch'
import { OAIClassifyView } from '../OAIClassifyView'
import { logFailure } from '../operations'
import { CameraPicture } from './CameraPicture'
import { useSight } from './useSight'

/**
 * A `style` that is passed in is dropped: the view always fills its parent.
 */
interface Properties extends ComponentProps<typeof View> {
  /**
   * Also called with nothing when there is no fault, so a shown message can be cleared.
   */
  onFault?: (fault?: SightFault) => void
}

/** The camera's picture, to photograph what is to be recognised. */
export function OVAIClassifyView({ onFault, style: _style, ...more }: Properties) {
  // Undefined until the session is there; until then the view stays empty.
  const viewfinder = useSight()?.viewfinder

  // The empty list makes this cleanup run at unmount only. Nobody waits for `dispose` by then, so
  // its failure goes to the log.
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
