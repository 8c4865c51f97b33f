import type { SightSession } from '../sight/createSightSession'

/** Vehicles that stand where they may not. */
export const createOIllegallyParkView = ({ parking }: Pick<SightSession, 'parking'>) => ({
  onStart: async () => parking.begin(),
  onDestroy: async () => parking.camera.close(),
})
