import type { RangeMode } from '../codes/RangeMode'
import type { Color, ObjectStyle, TextStyle } from '../document/style'

/** What a layer tells of its data: part of the map document, plain values alone. */
export type Theme =
  | UniqueTheme
  | RangeTheme
  | LabelTheme
  | UniqueLabelTheme
  | RangeLabelTheme
  | GraphTheme
  | DotDensityTheme
  | GraduatedSymbolTheme
  | HeatTheme
  | GridUniqueTheme
  | GridRangeTheme

export type GridTheme = GridUniqueTheme | GridRangeTheme
export type ObjectTheme = Exclude<Theme, GridTheme>

export type ThemeKindName = Theme['kind']
export type ThemeOf<Name extends ThemeKindName> = Extract<Theme, { kind: Name }>

/** Each value of a field in a colour of its own. */
export interface UniqueTheme {
  readonly kind: 'unique'
  readonly field: string
  readonly classes: ValueClasses
}

/** The values of a field from one bound to the next in one colour. */
export interface RangeTheme {
  readonly kind: 'range'
  readonly field: string
  readonly classes: RangeClasses
}

/** Words beside each object, all alike. */
export interface LabelTheme {
  readonly kind: 'label'
  readonly label: Label
}

/** `field` decides the colour of a label, `label.field` gives its words. */
export interface UniqueLabelTheme {
  readonly kind: 'uniqueLabel'
  readonly field: string
  readonly classes: ValueClasses
  readonly label: Label
}

export interface RangeLabelTheme {
  readonly kind: 'rangeLabel'
  readonly field: string
  readonly classes: RangeClasses
  readonly label: Label
}

/** A small graph of several fields on each object. */
export interface GraphTheme {
  readonly kind: 'graph'
  readonly fields: readonly string[]
  readonly form: GraphForm
  readonly growth: Growth
  /** The greatest graph, 1 to 20. */
  readonly size: number
  /**
   * What the greatest graph shows, taken from the whole dataset when fields or form are chosen (`greatestOf`): so the same
   * value has the same size wherever the map is.
   */
  readonly greatest: number
  readonly scheme: ColorScheme
}

/** One dot for so much of a field's value, scattered over each region. */
export interface DotDensityTheme {
  readonly kind: 'dotDensity'
  readonly field: string
  /** What one dot stands for. */
  readonly value: number
  /** Millimetres. */
  readonly size: number
  readonly symbol: number
  readonly color: Color
}

/** A symbol on each object that grows with a field's value. */
export interface GraduatedSymbolTheme {
  readonly kind: 'graduatedSymbol'
  readonly field: string
  /** The value at which the symbol has just its size. */
  readonly base: number
  readonly growth: Growth
  /** Millimetres. */
  readonly size: number
  readonly symbol: number
  readonly color: Color
}

/** Where points lie close together. */
export interface HeatTheme {
  readonly kind: 'heat'
  /** How far one point reaches, 1 to 50 layout units. */
  readonly radius: number
  /** How softly it ends, 0 to 1. */
  readonly blur: number
  /** How much of the greatest heat has the last colour, 0 to 1. */
  readonly weight: number
  readonly scheme: ColorScheme
}

export interface GridUniqueTheme {
  readonly kind: 'gridUnique'
  readonly classes: ValueClasses
}

export interface GridRangeTheme {
  readonly kind: 'gridRange'
  readonly classes: RangeClasses
}

/** Invisible classes aren't drawn. */
export interface ThemeClass {
  readonly visible: boolean
  /** "#RRGGBB" */
  readonly color: string
  /** What legends call it, where that isn't its value or its bounds: a grid may say what a value stands for. */
  readonly name?: string
  /** What its objects have besides its colour. */
  readonly look?: ClassLook
}

export type ClassLook = Omit<ObjectStyle, 'plot'>

export interface ValueClass extends ThemeClass {
  readonly value: string | number
}

/** Objects with other values look as their layer says. */
export interface ValueClasses {
  /** Ascending. */
  readonly items: readonly ValueClass[]
  readonly scheme: ColorScheme
}

export interface RangeClasses {
  readonly items: readonly ThemeClass[]
  /** Where the next class begins, ascending: one fewer than classes. The first and the last have no outer bound. */
  readonly breaks: readonly number[]
  readonly mode: ClassMethod
  readonly scheme: ColorScheme
}

export type ClassMethod = (typeof RangeMode)[keyof typeof RangeMode]

export interface Label {
  readonly field: string
  readonly style: TextStyle
  readonly back: BackShape
  readonly backColor: Color
}

/**
 * `ordered` runs from few to many, `opposed` from one end over a pale middle to the other; `distinct` colours only
 * keep apart.
 */
export interface ColorScheme {
  readonly kind: 'ordered' | 'opposed' | 'distinct'
  readonly colors: readonly string[]
}

export const backShapes = ['none', 'diamond', 'roundRect', 'rect', 'ellipse', 'triangle'] as const
export type BackShape = (typeof backShapes)[number]

export const graphForms = [
  'area',
  'step',
  'line',
  'point',
  'bar',
  'bar3d',
  'pie',
  'pie3d',
  'rose',
  'rose3d',
  'stackBar',
  'stackBar3d',
  'ring',
] as const
export type GraphForm = (typeof graphForms)[number]

/** How a size follows a value: in constant proportion, or by its logarithm or square root. */
export const growths = ['constant', 'logarithm', 'squareRoot'] as const
export type Growth = (typeof growths)[number]
