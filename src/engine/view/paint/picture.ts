import type { RasterBlock, ViewBlock } from '../../data/types'
import type { Style } from '../../document/style'
import type { Bounds, CoordinateSystem, Position } from '../../geometry/types'
import type { Context } from '../../symbols/paths'
import type { SymbolLibrary } from '../../symbols/types'
import type { GridTheme, ObjectTheme } from '../../theme/types'
import type { Camera } from '../camera'
import type { ScreenPoint } from '../types'
import type { Room } from './Room'
import type { Tone } from './tone'

/** Everything a painter needs for one picture of neighbouring layers, free of documents and datasources. */
export interface Picture {
  camera: Camera
  /** How much of its middle is on the screen; all when nothing is said. */
  screen?: { width: number; height: number }
  crs: CoordinateSystem
  /** Canvas pixels of one layout unit. */
  ratio: number
  look: Look
  /** From the bottom to the top. */
  layers: PaintedLayer[]
}

/** What the map's settings say about the look of everything on it. */
export interface Look {
  tone: Tone
  /** Texts may cover each other. */
  overlap: boolean
  /** Markers and texts stay upright when the map turns. */
  fixedMarkers: boolean
  fixedTexts: boolean
  /** Texts that turn with the map are never upside down. */
  readable: boolean
  clip: Bounds | null
}

/** `block` names what `Painter.keep` was given. */
export type PaintedLayer =
  | { kind: 'vector'; block: string; style: Style; theme?: ObjectTheme; opacity: number; hidden: number[] }
  | { kind: 'raster'; block: string; look: RasterLook; opacity: number }
  | { kind: 'world'; folder: string; language: string; opacity: number }

export interface RasterLook {
  brightness: number
  contrast: number
  displayMode: number
  stretchType: number
  noData: string | null
  theme?: GridTheme
}

export type PaintedBlock =
  | { kind: 'vector'; block: ViewBlock }
  /** Several where the picture reaches across the edge of the world. */
  | { kind: 'raster'; pieces: { block: RasterBlock; bounds: Bounds }[] }
  | { kind: 'counts'; points: PointCounts }

/** How many points lie in each cell over the bounds, rows from the top. */
export interface PointCounts {
  bounds: Bounds
  width: number
  height: number
  counts: Float32Array
}

/** One layer on its way into a picture. */
export interface Painting {
  /** Nothing but words, which are drawn above all else. */
  readonly isWords?: boolean
  /** Leaves out the texts that would cover others. Layers above come first. */
  placeTexts?(context: Context, room: Room): void
  draw(context: Context): void | Promise<void>
  /** What lies within reach of a point, also where it is drawn far from the places of its objects. */
  hitsAt?(point: ScreenPoint, reach: number): Hit[]
  /** Whether nothing below can be seen at a point. */
  hides?(point: ScreenPoint): boolean
  /** Ids of objects whose texts would have covered others. */
  readonly withoutRoom?: readonly number[]
}

/** Something drawn for an object, as a finger finds it; distances are layout units. */
export interface Hit {
  id: number
  isLine?: boolean
  /** 0 on it. */
  beside: number
  fromMiddle: number
}

/** What a finger finds of one layer. */
export interface PaintedHits {
  hits: Hit[]
  withoutRoom: readonly number[]
  hides: boolean
  /** No layer covers it. */
  isWords: boolean
}

/** What a layer of objects is painted by, beside its data. */
export interface PaintingTerms {
  /** The same for all pictures of a layer, so that one can be painted with an eye to the one before. */
  layer: object
  picture: Omit<Picture, 'layers'>
  style: Style
  /** Ids of objects not to be drawn. */
  hidden: ReadonlySet<number>
}

/** Paints in a thread of its own. */
export interface Painter {
  /** Takes the data of one layer, until `drop`. */
  keep(name: string, block: PaintedBlock): Promise<void>
  drop(name: string): Promise<void>
  /** The symbols to draw with from now on. */
  learn(libraries: readonly SymbolLibrary[]): Promise<void>
  paint(picture: Picture): Promise<ImageBitmap>
  /** What lies around a position of the map in the last pictures of these blocks, in their order. */
  hitsAt(blocks: readonly string[], place: Position, reach: number): Promise<PaintedHits[]>
}
