import type { MarkerSymbol } from '../symbols/types'
import type { ShapeName } from './shapes'

/**
 * The plot symbol that an object is drawn as. It carries its drawing along, so that a map looks the same where nobody
 * has the library. Colours and sizes stand in the object's style: `marker` of a symbol on one point, `line` of all others.
 */
export interface PlotLook {
  /** Name of its library. */
  library: string
  code: number
  /** How many points it takes: it is drawn from the least on. */
  points: readonly [least: number, most: number]
  /** Of a symbol that takes its form from several points. */
  shape?: ShapeName
  /** Of a symbol on one point. */
  marker?: MarkerSymbol
  /** How it looks at a moment of a play. Data never hold it. */
  moment?: PlotMoment
}

export interface PlotMoment {
  /** How much of it is drawn, from 0 to 1. */
  grown: number
  /** Millimetres that its faces are wider by. */
  edge?: number
  /** Of the line around everything. */
  rimColor?: string
  rimWidth?: number
}
