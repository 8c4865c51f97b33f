import type { Position } from '../geometry/types'

/** What tools draw into the scene, on the ground or above it. Positions are longitude, latitude and height. */
export interface Drawing {
  kind: 'point' | 'text' | 'line' | 'region' | 'dot'
  positions: readonly Position[]
  text?: string
  color: string
}

export type DrawingGroup = 'marks' | 'measured' | 'way' | 'circle'
