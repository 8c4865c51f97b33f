import type { SightSession } from '../sight/createSightSession'

/** Vehicles that stand where they may not. */
export const createOIllegallyParkView = ({ parking }: Pick<SightSession, 'parking'>) => ({
  /** Also opens the camera again when it had failed. */
  async onStart() {
    parking.begin()
    if (parking.camera.now.fault) await parking.camera.open()
  },
  onDestroy: async () => parking.camera.close(),
})
