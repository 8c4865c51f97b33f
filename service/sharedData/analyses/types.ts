/** A dataset with points that lies in a shared archive. */
export interface PointSet {
  path: string
  dataset: string
  /** With numbers. */
  fields: string[]
}

/** Points on web maps, in metres, each with a value. */
export interface Points {
  x: number[]
  y: number[]
  values: number[]
}

/** x and y in turn, in metres of web maps. */
export type Ring = number[]

/** Pieces of land with a value each: cells that are all alike around their middles, or regions. */
export interface Areas {
  values: number[]
  /** Of every cell, around its middle. */
  corners?: Ring
  middles?: number[]
  regions?: Ring[][]
}

/** A map that an analysis has made, as it is kept. */
export interface ResultMap extends Omit<Areas, 'values'> {
  name: string
  /** In degrees. */
  bounds: { left: number; bottom: number; right: number; top: number }
  /** Red, green and blue of each class. */
  colors: number[][]
  /** The class of each piece. */
  classes: number[]
}
