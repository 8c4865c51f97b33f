import type { RasterBlock, ViewBlock } from '../../data/types'
import type { Style } from '../../document/style'
import type { ColorMode } from '../../document/types'
import type { Camera } from '../camera'

/** Everything a painter needs for one picture of neighbouring layers, free of documents and datasources. */
export interface Picture {
  camera: Camera
  /** Canvas pixels of one layout unit. */
  ratio: number
  tone: Tone
  /** Texts may cover each other. */
  overlap: boolean
  /** What turns with the map instead of staying upright, in radians clockwise. */
  markerTurn: number
  textTurn: number
  /** From the bottom to the top. */
  layers: PaintedLayer[]
}

/** How the whole map's colours are changed. */
export interface Tone {
  mode: ColorMode
  /** By fixed-colour code, −100 to 100. */
  fixed: Readonly<Record<number, number>>
}

/** `block` names what `Painter.keep` was given. */
export type PaintedLayer =
  | { kind: 'vector'; block: string; style: Style; opacity: number; hidden: number[] }
  | { kind: 'raster'; block: string; look: RasterLook; opacity: number }

export interface RasterLook {
  brightness: number
  contrast: number
  displayMode: number
  stretchType: number
  noData: string | null
}

export type PaintedBlock = ViewBlock | RasterBlock

/** Paints in a thread of its own where the device allows it. */
export interface Painter {
  /** Takes the data of one layer, until `drop`. */
  keep(block: string, data: PaintedBlock): Promise<void>
  drop(block: string): Promise<void>
  paint(picture: Picture): Promise<ImageBitmap>
}
