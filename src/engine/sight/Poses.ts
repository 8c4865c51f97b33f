/*
 * Each camera picture goes to the worker for a pose, then with the current time through the
 * steadying step; only a pose that comes out of it steers the map, is emitted and goes back to the
 * camera watch.
 */
import type { Remote } from '@/platform/worker/channel'
import { EventConst } from '../codes/EventConst'
import type { Session } from '../session'
import { CameraWatch } from './CameraWatch'
import type { Gesture, Pose } from './readGesture'
import type { Sight } from './sight.worker'
import { steadyPose } from './steadyPose'
import { type SteeringMode, steerMap } from './steerMap'

/**
 * The other gestures have no entry, so they fall back to the pose's own.
 */
const mirrored: Partial<Record<Gesture, Gesture>> = { left: 'right', right: 'left' }

/** Reads what somebody's arms say, tells it, and steers the map by it. */
export class Poses {
  readonly camera = new CameraWatch(async (picture) => this.#hear(await this.sight().pose(picture)))
  mode: SteeringMode = 'MODE_PAN'
  steers = false
  #steady = steadyPose()

  constructor(
    private readonly session: Session,
    private readonly sight: () => Remote<Sight>,
  ) {}

  #hear(seen: Pose | undefined): Pose | undefined {
    const pose = this.#steady(seen, performance.now())
    if (!pose) return undefined
    // Whoever looks at the screen sees a mirror there.
    const gesture = (this.camera.isMirror && mirrored[pose.gesture]) || pose.gesture
    if (this.steers && this.session.view) steerMap(this.session.view, this.mode, gesture)
    // In a mirrored view, a left pose scored 0.874 is told as "right,87%".
    this.session.events.emit(EventConst.POSE_CHANGED, {
      poseType: `${gesture},${Math.round(pose.score * 100)}%`,
    })
    // This still holds the gesture as read, not the swapped one.
    return pose
  }
}
