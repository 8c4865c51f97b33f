import type { DatasetKind } from '../codes/DatasetType'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'
import type { GridTheme, ObjectTheme } from '../theme/types'
import type { Color, Style } from './style'
import type { TileSource } from './tileSources'

/**
 * The open map as one value. It is never changed in place: every operation makes the next document out of the
 * last one, so that undo, cancel and "modified" need nothing but comparing and keeping documents.
 */
export interface MapDocument {
  readonly name: string
  /** Drawn from the last to the first: the first covers the others. */
  readonly layers: readonly MapLayer[]
  /** Where the layers' data come from, by alias. */
  readonly datasources: readonly DatasourceLink[]
  readonly crs: CoordinateSystem
  readonly view: MapViewState
  readonly settings: MapSettings
}

export interface DatasourceLink {
  readonly alias: string
  /** A file datasource's path in the device tree, or the address of an online source, without any key. */
  readonly server: string
  /** Datasource engine code: 219 is a file. */
  readonly engineType: number
  readonly driver?: string
}

export interface MapViewState {
  readonly center: Position
  /** N of "1:N". */
  readonly scale: number
  /** Degrees, clockwise. */
  readonly angle: number
  readonly slant: number
}

export type ColorMode = 0 | 1 | 2 | 3 | 4

export interface MapSettings {
  /** "#RRGGBB" */
  readonly background: string
  readonly colorMode: ColorMode
  /** Adjustments of brightness, hue and saturation, −100 to 100, by fixed-colour code. */
  readonly fixedColors: Readonly<Record<number, number>>
  readonly antialias: boolean
  /** Labels and symbols may cover each other. */
  readonly overlap: boolean
  readonly fixedMarkerAngle: boolean
  readonly fixedTextAngle: boolean
  readonly fixedTextOrientation: boolean
  readonly visibleScalesEnabled: boolean
  readonly visibleScales: readonly number[]
  /** Layers of another coordinate system are transformed while drawing. */
  readonly dynamicProjection: boolean
  /** Everything outside is not drawn. */
  readonly clip: Bounds | null
}

interface LayerCommon {
  /** Unique in the map and stable: "Roads@Field". */
  readonly name: string
  /** What the user calls it. */
  readonly caption: string
  readonly visible: boolean
  /** Greatest and least N of "1:N" at which the layer is drawn; 0: no limit. */
  readonly minScale: number
  readonly maxScale: number
  /** 0 to 1, over all the layer draws. */
  readonly opacity: number
}

export interface LayerGroup extends LayerCommon {
  readonly kind: 'group'
  readonly layers: readonly MapLayer[]
}

/** Points, lines, regions, texts, CAD objects or a network of one dataset. */
export interface VectorLayer extends LayerCommon {
  readonly kind: 'vector'
  readonly alias: string
  readonly dataset: string
  readonly type: DatasetKind
  readonly editable: boolean
  readonly selectable: boolean
  readonly snapable: boolean
  readonly style: Style
  /** A condition; only objects that meet it are drawn. */
  readonly filter: string
  /** Objects that it says nothing of look as `style` says. */
  readonly theme?: ObjectTheme
}

export interface RasterLayer extends LayerCommon {
  readonly kind: 'raster'
  readonly alias: string
  readonly dataset: string
  readonly type: DatasetKind
  /** −100 to 100. */
  readonly brightness: number
  readonly contrast: number
  /** 0 composite, 1 stretched. */
  readonly displayMode: number
  /** 0 none to 5, as the code table of stretch types says. */
  readonly stretchType: number
  readonly noData: Color
  /** Takes the place of all that is said here about looks. */
  readonly theme?: GridTheme
}

/** An online base map or map service. */
export interface TileLayer extends LayerCommon {
  readonly kind: 'tiles'
  readonly alias: string
  readonly dataset: string
  /** How its pictures are asked for, where only the service could tell. */
  readonly source?: TileSource
}

export type DataLayer = VectorLayer | RasterLayer | TileLayer
export type MapLayer = LayerGroup | DataLayer
