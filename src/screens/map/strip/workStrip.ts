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
  /** How it is made. */
  way?: string
}

interface Shown {
  work?: Work
}

let shown: Shown = {}
const listeners = new Set<() => void>()

/** The small strip above the map that says what is being made, and where it goes. */
export const workStrip = {
  /** Changes what is named and leaves the rest. */
  say(change: Shown): void {
    shown = { ...shown, ...change }
    for (const listener of listeners) listener()
  },
  now: () => shown,
  subscribe(listener: () => void): () => void {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
}
