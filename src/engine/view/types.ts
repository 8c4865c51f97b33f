import type { ObjectStyle, Style } from '../document/style'
import type { MapDocument } from '../document/types'
import type { Bounds, Geometry, Position } from '../geometry/types'
import type { Hit } from './paint/picture'

/** Layout units from the upper left corner of the map. */
export type ScreenPoint = { x: number; y: number }

/** A touch, as tools get it. */
export interface Touch {
  screen: ScreenPoint
  /** In the map's coordinate system, after snapping when a tool asks for it. */
  map: Position
  /** Half the width of a finger, in map units. */
  tolerance: number
}

/** What fingers mean while a tool is active. Whatever a tool leaves out keeps its usual meaning. */
export interface TouchTool {
  /** Comes at once, without waiting for a second tap. */
  tap?(touch: Touch): void
  longPress?(touch: Touch): void
  /** True takes the drag away from panning; `drag` and `dragEnd` follow. */
  dragStart?(touch: Touch): boolean
  drag?(touch: Touch): void
  dragEnd?(touch: Touch): void
  /** Snap touches to objects of layers that allow it. */
  snaps?: boolean
}

/** Something drawn above the map that belongs to no dataset: drafts, handles, highlights, markers. */
export interface OverlayItem {
  geometry: Geometry
  style: Partial<Style> & Pick<ObjectStyle, 'plot'>
  text?: string
  /** Small discs on the vertices, for fingers to take. */
  handles?: boolean
  /** The start of a line bears an arrow in the direction of the line, of the same size at every scale. */
  arrow?: boolean
}

/** A sign that stands on a place of the map and answers a tap. */
export interface Callout {
  /** In the map's system. */
  place: Position
  /** Read out by screen readers, and on the sign when it has no picture. */
  title: string
  /** Answers the address of a small picture, asked for once the sign is seen. */
  picture?(): Promise<string | undefined>
  /** Of the whole sign: it shows somebody, not something. */
  color?: string
  /** Layout units, its frame included; as much as its words or its picture need where nothing is said. */
  width?: number
  height?: number
  press?(): void
}

/**
 * The map on the screen. It draws whatever document it is given and touches only what differs from the last
 * one. It knows nothing of sessions, files or tools.
 */
export interface DrawnMap {
  readonly id: number
  show(document: MapDocument | null): void
  /** The named dataset has changed: draw it anew. Without a name all is fetched again, online maps too. */
  refresh(path?: string, dataset?: string): void
  /**
   * Replaces the named group of overlay items; an empty list removes it. What stands in for objects of the map turns and is
   * coloured as the map is.
   */
  setOverlay(name: string, items: OverlayItem[], standsIn?: boolean): void
  /**
   * Replaces the named group of callouts; an empty list removes it. Where many lie close together the first one stands
   * for the others, unless `all` are to be seen. While a tool takes taps, they don't answer.
   */
  setCallouts(name: string, callouts: readonly Callout[], all?: boolean): void
  /** Objects that are being edited are not drawn from their dataset meanwhile. */
  hide(layer: string, ids: number[]): void
  setTool(tool: TouchTool | null): void
  set(options: Partial<ViewOptions>): void

  size(): { width: number; height: number }
  bounds(): Bounds
  center(): Position
  /** Map units of one layout unit. */
  pixel(): number
  scale(): number
  /** What it is just moving to by itself; nothing while it rests or a finger moves it. */
  goal(): { center?: Position; scale?: number }
  /** Degrees, clockwise. */
  angle(): number
  /** Degrees that the map lies back; 0: seen from above. */
  slant(): number
  toMap(point: ScreenPoint): Position
  toScreen(position: Position): ScreenPoint
  /** What a finger finds in the picture, by layer; `reach` is in layout units. */
  hitsAt(place: Position, reach: number): Promise<ReadonlyMap<string, LayerHits>>
  /** Moves there calmly. Settles when the map is there, or somebody has led it elsewhere. */
  moveTo(target: ViewTarget): Promise<void>
  /** `covered` says what lies over the edges, where the screen doesn't know it yet. */
  fit(bounds: Bounds, covered?: Margins): void
  /**
   * Goes along with a place that moves, from a call with `anew` until the map is moved elsewhere: by a finger that drags
   * it or by whoever shows another place. Null ends it, too.
   */
  follow(place: Position | null, anew?: boolean): void
  /** Settles when all data in view have been drawn; online maps come when they come. */
  drawn(): Promise<void>
}

export interface LayerHits {
  hits: Hit[]
  /** Ids of objects whose texts aren't drawn, since they would cover others. */
  withoutRoom: readonly number[]
  /** A layer above lets nothing of it be seen there. */
  isCovered: boolean
}

export interface ViewTarget {
  center?: Position
  /** N of "1:N". */
  scale?: number
  /** So many times nearer; a map that still moves goes on from where it is going. */
  zoom?: number
  angle?: number
  slant?: number
}

/** How the map behaves for this run; nothing of it belongs to the document. */
export interface ViewOptions {
  /** Two fingers turn the map, or lay it back. Neither when the map comes up. */
  turn: boolean
  slant: boolean
  /** Whether drafts, markers and highlights are seen. */
  overlays: boolean
  /** Texts keep clear of each other, unless the map allows them to overlap. */
  clearTexts: boolean
  /** A glass beside the finger shows what it covers while it draws. */
  magnifier: boolean
  /** How overlay items look where they say nothing themselves. */
  draft: Partial<Style>
  /** The discs on vertices: colour, and radius in millimetres. */
  handle: { color: string; size: number }
}

/** What lies over the edges of the map, in layout units. */
export interface Margins {
  top: number
  right: number
  bottom: number
  left?: number
}

/** What the map tells whoever put it on the screen. */
export interface MapReports {
  touched?(kind: TouchKind, touch: Touch): void
  /** The map shows another place, scale or angle; `resting` once it has stopped there. */
  moved?(resting: boolean): void
  /** By keyboard, the middle of the map was brought to this place, or tapped there. */
  pointed?(place: Position, isTapped: boolean): void
  /** Asked when the map goes to an area, which is to be seen as a whole. */
  covered?(): Margins
  /** Other providers than before have to be named; empty while no picture of an online map is on the screen. */
  credited?(credit: string): void
}
export type TouchKind = 'began' | 'ended' | 'tap' | 'doubleTap' | 'longPress' | 'scroll'
