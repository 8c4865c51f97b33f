import type { FileService } from '@/platform/files/files'
import type { Position } from '@/platform/position'
import type { Session } from '../session'
import { CameraWatch } from './CameraWatch'
import { ChosenModel } from './ChosenModel'
import { Detection } from './Detection'
import { Parking } from './Parking'
import { Poses } from './Poses'
import { startSight } from './startSight'

export type SightSession = ReturnType<typeof createSightSession>

/** All that looks at pictures. One for the services and for the views that show the camera. */
export function createSightSession(session: Session, files: FileService, position: Position) {
  const sight = startSight()
  /** Shows what is to be photographed; nobody looks at it meanwhile. */
  const viewfinder = new CameraWatch(async () => undefined)
  viewfinder.isLooking = false
  return {
    viewfinder,
    sight,
    /** Tells what a photo shows. */
    teller: new ChosenModel('photoModel', session, files, (own) => sight().checkTeller(own)),
    detection: new Detection(
      session,
      files,
      sight,
      position,
      new ChosenModel('cameraModel', session, files, (own) => sight().checkFinder(own)),
    ),
    poses: new Poses(session, sight),
    parking: new Parking(session, files, sight),
  }
}
