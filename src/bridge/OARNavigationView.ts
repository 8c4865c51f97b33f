import { guidanceEvents } from '@/engine/ar/guidance/guidanceEvents'
import { events } from './events'
import { forward } from './operations'

export interface ArGuidanceHandlers {
  onDestination?(): void
  onDeviated?(): void
}

let ends: (() => void)[] = []

function removeListener(): void {
  for (const end of ends) end()
  ends = []
}

/** Guidance along the way that was found last, in the camera's picture. */
export const OARNavigationView = {
  ...forward('OARNavigationView', {
    setPosition: [],
    getPosition: [],
    getNavPath: [undefined, ''],
    clearNavPath: [],
  }),
  /** A later record of handlers takes the place of an earlier one. */
  addListener({ onDestination, onDeviated }: ArGuidanceHandlers): void {
    removeListener()
    if (onDestination) ends.push(events.on(guidanceEvents.arrived, () => onDestination()))
    if (onDeviated) ends.push(events.on(guidanceEvents.astray, () => onDeviated()))
  },
  removeListener,
}
