import { OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { PositionError } from '@/platform/position'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { showOutcome, unplacedPlan, whyFailed } from '@/utils/whyFailed'
import { wantsRoughPosition } from './wantsRoughPosition'

/** A position that comes so soon, in ms, needs no words. */
const atOnce = 300

/** Ends each search that somebody still waits for. */
const searches = new Set<() => void>()

/** Shows that the device looks for its position, and says why there is none. A search that is given up answers nothing. */
export function searchPosition(work: () => Promise<unknown>): Promise<boolean | undefined> {
  return new Promise((answer) => {
    const say = () => GLOBAL.bubblePane?.addBubble({ title: words().Profile.MAP_AR_DATUM_AUTO_LOCATIONING })
    const timer = setTimeout(say, atOnce)
    const end = (isFound?: boolean) => {
      clearTimeout(timer)
      searches.delete(giveUp)
      if (searches.size === 0) GLOBAL.bubblePane?.clear()
      answer(isFound)
    }
    const giveUp = () => end()
    searches.add(giveUp)
    const fail = async (error: PositionError): Promise<void> => {
      console.warn(`No position is taken: ${error}`)
      if (!searches.has(giveUp)) return
      if (error.code === 'inexact') {
        clearTimeout(timer)
        GLOBAL.bubblePane?.clear()
        if (!(await wantsRoughPosition(error.accuracy))) return end(false)
        return OCollector.addInexactPoint().then(end, fail)
      }
      const { OPEN_LOCATION, LOCATION_ERROR, SAVE_FAILED } = words().Prompt
      const reason = whyFailed(error)
      if (error.name === 'Unplaced') showOutcome('', unplacedPlan())
      // The device knows where it is, but can't keep it.
      else if (reason) showOutcome(SAVE_FAILED, reason)
      else Toast.show(error.code === 'denied' ? OPEN_LOCATION : LOCATION_ERROR)
      end(false)
    }
    work().then(() => searches.has(giveUp) && end(true), fail)
  })
}

/** Whoever cancels doesn't wait until the device has found itself. */
export function giveUpSearches(): void {
  for (const giveUp of [...searches]) giveUp()
}
