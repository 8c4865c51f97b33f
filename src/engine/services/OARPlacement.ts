/*
 * Turns calls into orders for a single placer of one kind of thing, and turns what the placer
 * tells into session events: a fault goes out under one shared event, anything else under an event
 * for the kind, with the thing's id. Calls that place or adjust something open the placer first,
 * while pausing, resuming, leaving and closing reach it directly.
 */
import { files } from '@/platform/files/files'
import type { ArStage } from '../ar/ArStage'
import { placementEvent, placementFault } from '../ar/things/placementEvents'
import { type TapAction, ThingPlacer } from '../ar/things/ThingPlacer'
import type { ThingKind, ThingStyle } from '../ar/things/types'
import { ThingShelf } from '../media/ThingShelf'
import type { DeviceSession } from '../session'

/** Puts things of one kind into the camera's picture. They are kept with the account, at their place on earth. */
export function createOARPlacement(session: DeviceSession, stage: ArStage, kind: ThingKind) {
  const placer = new ThingPlacer(kind, stage, (told) => {
    if (told.event === 'fault') session.events.emit(placementFault, told.error)
    else session.events.emit(placementEvent(kind, told.event), { id: told.id })
  })
  // Runs at the start of each call that goes through it, so the placer gets a shelf for the
  // account that the session holds at that moment.
  const opened = () => {
    placer.open(new ThingShelf(session.account, files))
    return placer
  }
  return {
    setPosition: async (x: number, y: number) => opened().stand(x, y),
    async setTapAction(action: TapAction) {
      opened().action = action
    },
    setPlaneVisible: async (isVisible: boolean) => opened().showPlane(isVisible),
    /** What the next tap on the ground places. */
    async choose(content: string, style?: ThingStyle) {
      opened().chosen = { content, style }
    },
    addHere: async (content: string, style?: ThingStyle) => opened().addHere({ content, style }),
    moveHere: async () => opened().moveHere(),
    async onPause() {
      stage.session?.pause()
      placer.rest(true)
    },
    async onResume() {
      stage.session?.resume()
      placer.rest(false)
    },
    onDestroy: async () => placer.close(),
    leavePlace: async () => placer.leave(),
  }
}
