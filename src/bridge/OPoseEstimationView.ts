import { EventConst } from '@/engine/codes/EventConst'
import { forward } from './operations'
import { subscribe } from './subscribe'

/** Gestures that steer the map. */
export const OPoseEstimationView = {
  ...forward('OPoseEstimationView', {
    setOperMode: [],
    setAssociationMap: [],
    setPoseOverlook: [],
    switchCamera: [],
    onResume: [],
    onPause: [],
    onDestroy: [],
  }),
  /** `poseType`: the gesture, a comma, and how sure it is. */
  addPoseListener: (listener: (event: { poseType: string }) => void) =>
    subscribe(EventConst.POSE_CHANGED, listener),
}
