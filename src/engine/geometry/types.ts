/** x and y, or longitude and latitude; a third number is a height. */
export type Position = number[]
export type Line = Position[]
/** The outer ring first, then its holes. Rings are closed: the last position repeats the first. */
export type Rings = Line[]

export type Geometry =
  | { type: 'Point'; coordinates: Position }
  | { type: 'MultiPoint'; coordinates: Position[] }
  | { type: 'LineString'; coordinates: Line }
  | { type: 'MultiLineString'; coordinates: Line[] }
  | { type: 'Polygon'; coordinates: Rings }
  | { type: 'MultiPolygon'; coordinates: Rings[] }

export interface Bounds {
  left: number
  bottom: number
  right: number
  top: number
}

/** A coordinate system as data carry it. Two are the same when their definitions are. */
export interface CoordinateSystem {
  /** The name that users see, for example "WGS 84 / UTM zone 50N". */
  name: string
  /** EPSG code, when it has one. */
  code?: number
  /** A proj text ("+proj=utm …") or a well-known text; empty: nobody knows where the data lie. */
  definition: string
  /** The well-known text that data came with, word for word: it goes out with them again. */
  original?: string
  /** Of a map: how data of other datums come there. Otherwise as the systems themselves know it. */
  transformation?: DatumTransformation
}

/** A way from the datum of data to that of a map. */
export interface DatumTransformation {
  readonly method: number
  /** Metres, arc seconds and parts per million, position-vector signs. */
  readonly parameters: readonly number[]
}
