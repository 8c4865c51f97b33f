import { createListeners } from '@/platform/listeners'
import type { ToolCode } from '../toolbar/FunctionModule'

/** What fingers or positions make right now. */
export interface Work {
  /** The bar of the tool that it belongs to: with it the strip goes. */
  bar: ToolCode
  /** Kind of the layer's dataset. */
  kind: number | string
  subject: string
  /** The layer that takes it. */
  layer: string
  path?: string
  /** How it is made. */
  way?: string
  /** How many objects the layer has by now. */
  stored?: number
  /** It is made of the device's positions: how they come is told, too. */
  hasPositions?: boolean
}

let present: Work | undefined
const listeners = createListeners()

/** What is being made, and where it goes: the small strip above the map says it. */
export const presentWork = {
  say(work?: Work): void {
    present = work
    listeners.tell()
  },
  now: () => present,
  subscribe: listeners.add,
}
