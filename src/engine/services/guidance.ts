import { speech } from '@/platform/speech'
import { EventConst } from '../codes/EventConst'
import { floorsOf } from '../roads/Floors'
import { Guide, type GuideDevices, type GuideListeners } from '../roads/guidance/Guide'
import type { FoundWays } from '../roads/types'
import type { Session } from '../session'

/** Leads along the ways that were found last. */
export function createGuidanceOperations(
  session: Session,
  found: FoundWays,
  devices: Omit<GuideDevices, 'showFloor'>,
) {
  const showFloor = (floor: string) => floorsOf(session).show(floor)
  const guide = new Guide(session, found, { ...devices, showFloor })
  // Outdoors nobody heeds the floors of the buildings on the way. At its end the one in view counts again.
  session.events.on('guided', (isGuided) => {
    if (!isGuided)
      session.events.emit(EventConst.IS_FLOOR_HIDDEN, { currentFloorID: floorsOf(session).shown })
  })
  let speaks = false
  let isSimulated = false
  const starting = (kind: keyof FoundWays) => async (mode: number) => {
    isSimulated = mode === 1
    guide.start(kind, isSimulated)
    return true
  }
  const listening =
    <Name extends keyof GuideListeners>(name: Name) =>
    async ({ callback }: { callback?: GuideListeners[Name] }) => {
      guide.listeners[name] = callback
      return true
    }
  return {
    /** 0: from where the device is; 1: a trip that is only shown. Both reject where no way was found. */
    indoorNavigation: starting('indoor'),
    outdoorNavigation: starting('outdoor'),
    isGuiding: async () => ({
      isIndoorGuiding: guide.kind === 'indoor',
      isOutdoorGuiding: guide.kind === 'outdoor',
      /** Of the last guidance, if there is none now: the next leg goes on like it. */
      isSimulated,
    }),
    async stopGuide() {
      guide.stop()
      return true
    },
    /** The map goes along again. */
    async followGuide() {
      guide.comeBack()
      return true
    },
    /** Makes simulated trips so many times faster, for those who can't wait. */
    async hurryGuide(haste: number) {
      guide.haste = haste
      return true
    },
    setGuideListener: listening('report'),
    setIndustryNavigationListener: listening('arrived'),
    setStopNavigationListener: listening('stopped'),

    async initSpeakPlugin() {
      speaks = true
      return true
    },
    async destroySpeakPlugin() {
      speaks = false
      speech.hush()
      return true
    },
    /** Says it aloud once the voice is prepared, where the device has one. */
    async speakGuide(text: string) {
      if (speaks) speech.say(text)
      return speaks
    },
  }
}
