import { guard } from '../operations'
import { native } from '../registry'

let canTurn = false
let canSlant = false

export const turning = guard('OMap', {
  enableRotateTouch(enabled?: boolean) {
    if (enabled === undefined) return undefined
    canTurn = enabled
    return native('OMap').enableRotateTouch(enabled)
  },
  enableSlantTouch(enabled?: boolean) {
    if (enabled === undefined) return undefined
    canSlant = enabled
    return native('OMap').enableSlantTouch(enabled)
  },
  isEnableRotateTouch: () => canTurn,
  isEnableSlantTouch: () => canSlant,
})

/** Whatever is opened starts with north up, seen from straight above, and no finger turns or slants it. */
export function turnNorth(): void {
  canTurn = false
  canSlant = false
  const map = native('OMap')
  const steps = [
    map.enableRotateTouch(false),
    map.enableSlantTouch(false),
    map.setMapAngle(0),
    map.setMapSlantAngle(0),
  ]
  // When the opening failed there may be no map to turn; the opening itself has said so.
  for (const step of steps) Promise.resolve(step).catch(() => {})
}
