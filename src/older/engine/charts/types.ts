import type { Position } from '@/engine/geometry/types'

/** A place that a chart shows, in the map's own numbers. */
export interface ChartPlace {
  readonly at: Position
  readonly value: number
  name?: string
  /** Where lines lead from here. */
  related: ChartPlace[]
}

/** The colours of a chart from few to many, and what they stand for. */
export interface ChartColors {
  /** "#RRGGBB" */
  colors: readonly string[]
  /** Where the second colour begins and each one after it; without them the values are divided evenly. */
  bounds: readonly number[]
  /** In place of the bounds, in the legend. */
  labels: readonly string[]
}

export interface ChartLook {
  colors: ChartColors
  /** Clusters say how many places they stand for, or what these come to. */
  says: 'count' | 'sum'
  foldColor: string
  unfoldColor: string
  childColor: string
  endColor: string
  /** Millimetres. */
  childSize: number
  lineWidth: number
  /** Marker that runs along the lines. */
  runner: number
}
