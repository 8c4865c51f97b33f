/** What symbols are made of. They are kept in libraries as JSON. */

export type SymbolKind = 'marker' | 'line' | 'fill'

/** The colour that the style gives, or a fixed one. */
export type Ink = 'color' | (string & {})

/** One path of a symbol, in the units of its drawing. */
export interface SymbolPath {
  d: string
  fill?: Ink
  stroke?: Ink
  width?: number
}

/** A drawing on a square of `box` units, as wide as the marker's size. */
export interface MarkerSymbol {
  id: number
  name: string
  box: number
  /** What lies on the object's position; the middle of the box when absent. */
  anchor?: [x: number, y: number]
  paths: SymbolPath[]
}

/** All measures are widths of the line. */
export interface LineSymbol {
  id: number
  name: string
  strokes: LineStroke[]
  /** Small drawings along the line. */
  marks?: LineMark[]
}
export interface LineStroke {
  /** 1 when absent. */
  width?: number
  /** To the left of the line's direction. */
  offset?: number
  dash?: number[]
  ink?: Ink
  cap?: 'butt' | 'round'
}
export interface LineMark {
  every: number
  /** From the line's start to the first mark; half a step when absent. */
  start?: number
  paths: SymbolPath[]
}

/** A tile of `size` millimetres that repeats without a seam over the background. */
export interface FillSymbol {
  id: number
  name: string
  size: [width: number, height: number]
  paths: SymbolPath[]
}

export interface SymbolOfKind {
  marker: MarkerSymbol
  line: LineSymbol
  fill: FillSymbol
}
export type AnySymbol = SymbolOfKind[SymbolKind]

export interface SymbolGroup<K extends SymbolKind = SymbolKind> {
  name: string
  symbols: SymbolOfKind[K][]
  groups: SymbolGroup<K>[]
}

/** The whole of a ".sym" (markers), ".lsl" (lines) or ".bru" (fills) file. */
export interface SymbolLibrary<K extends SymbolKind = SymbolKind> {
  format: 'quorvi-symbols'
  version: 1
  kind: K
  root: SymbolGroup<K>
}
