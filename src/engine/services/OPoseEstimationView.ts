/*
 * Passes each call on to the `poses` of a sight session, whose mode, steering flag and camera are
 * the only state.
 */
import type { SightSession } from '../sight/createSightSession'
import type { SteeringMode } from '../sight/steerMap'

/** Gestures of whoever stands before the camera. */
export function createOPoseEstimationView({ poses }: Pick<SightSession, 'poses'>) {
  return {
    async setOperMode(mode: SteeringMode) {
      poses.mode = mode
      return true
    },
    /** Whether they steer the map. */
    async setAssociationMap(steers: boolean) {
      poses.steers = steers
      return true
    },
    async setPoseOverlook(isOn: boolean) {
      poses.mode = isOn ? 'MODE_OVERLOOK' : 'MODE_PAN'
      return true
    },
    switchCamera: () => poses.camera.turn(),
    onResume: () => poses.camera.open(),
    onPause: async () => poses.camera.close(),
    // Steering ends with the camera, but the mode stays as it was last set.
    async onDestroy() {
      poses.camera.close()
      poses.steers = false
    },
  }
}
