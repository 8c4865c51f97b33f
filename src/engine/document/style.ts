import type { PlotLook } from '../plot/PlotLook'

/** "#RRGGBB", or null for "not drawn". */
export type Color = string | null

/** Sizes and widths are millimetres on the screen, angles degrees counter-clockwise, opacity 0 to 1. */
export interface MarkerStyle {
  symbol: number
  size: number
  color: Color
  angle: number
  opacity: number
}
export interface LineStyle {
  symbol: number
  width: number
  color: Color
  opacity: number
}
export interface FillStyle {
  symbol: number
  color: Color
  back: Color
  opacity: number
  /** Runs over each region from `color` to `back`, or to white, in place of the symbol. */
  gradient?: Gradient
}
/** From left to right, or from the middle outwards in circles or squares. */
export type Gradient = 'linear' | 'radial' | 'square'
export interface TextStyle {
  font: string
  size: number
  color: Color
  angle: number
  bold: boolean
  italic: boolean
  underline: boolean
  strikeout: boolean
  shadow: boolean
  outline: boolean
  /** Which point of the text lies on its position: a code of `TextAlignment`. Without one, its upper left corner. */
  alignment?: number
}

/** How one kind of object looks: regions use `fill` with `line` as their border. */
export interface Style {
  marker: MarkerStyle
  line: LineStyle
  fill: FillStyle
  text: TextStyle
}

/** What an object of a CAD or text dataset says about its own look; the rest comes from its layer. */
export interface ObjectStyle {
  marker?: Partial<MarkerStyle>
  line?: Partial<LineStyle>
  fill?: Partial<FillStyle>
  text?: Partial<TextStyle>
  plot?: PlotLook
}
