/*
 * Shows the camera picture of the pose part of the sight session and steers its service along with
 * the life of the view. The frame stays empty until useSight has a session. Resuming and pausing
 * come from followForeground, the end from unmounting.
 */
import { type ComponentProps, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SightFault } from '@/engine/sight/CameraWatch'
import { OPoseEstimationView } from '../OPoseEstimationView'
import { logFailure } from '../operations'
import { CameraPicture } from './CameraPicture'
import { followForeground } from './followForeground'
import { useSight } from './useSight'

interface Properties extends ComponentProps<typeof View> {
  onFault?: (fault?: SightFault) => void
}

/** Whoever stands before the camera, and whose gestures are read. */
export function OVAIPoseEstimationView({ onFault, style: _style, ...more }: Properties) {
  const poses = useSight()?.poses

  useEffect(() => {
    const failed = (error: unknown) => logFailure('OVAIPoseEstimationView', error)
    const end = followForeground(
      () => void OPoseEstimationView.onResume().catch(failed),
      () => void OPoseEstimationView.onPause().catch(failed),
    )
    return () => {
      end()
      // The following has ended by now, so no change of foreground can resume what is being
      // closed. Destroying waits until pausing has resolved, and a rejection of either is logged.
      OPoseEstimationView.onPause().then(OPoseEstimationView.onDestroy).catch(failed)
    }
  }, [])
  return (
    <View {...more} style={styles.cover}>
      {poses && <CameraPicture camera={poses.camera} isWhole onFault={onFault} />}
    </View>
  )
}

const styles = StyleSheet.create({ cover: { position: 'absolute', inset: 0 } })
