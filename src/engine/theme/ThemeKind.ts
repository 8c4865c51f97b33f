import type { CellValues, ViewBlock, ViewQuery } from '../data/types'
import type { Shape } from '../document/shape'
import type { ObjectStyle } from '../document/style'
import type { SampleKind } from '../symbols/drawSample'
import type { Painting, PaintingTerms, PointCounts } from '../view/paint/picture'
import type { Theme } from './types'

/** What one kind of theme knows of itself. Everybody else asks the table of kinds. */
export interface ThemeKind<T extends Theme> {
  /** By which callers tell the kinds apart; 0: a heat map, which has a flag of its own. */
  readonly code: number
  /** Its place in the map's file. */
  readonly shape: Shape<Omit<T, 'kind'>>
  /** Whose values the painter needs for each object. A change of anything else fetches no data. */
  fields(theme: T): readonly string[]
  /** Which objects stand for the others where these lie too close; or points counted cell by cell in place of objects. */
  readonly needs?: ViewQuery['thinning'] | 'counts'
  /** For each object of the block its look beside that of the layer; null: the layer's alone, `unseen`: none. */
  looks?(theme: T, block: ViewBlock): readonly (ObjectStyle | null)[]
  /** Paints in place of the objects. */
  paint?(theme: T, block: ViewBlock, terms: PaintingTerms): Painting
  /** Paints from counted points. */
  paintCounts?(theme: T, points: PointCounts, terms: PaintingTerms): Painting
  /** A grid's values as colours from the top byte on alpha, blue, green and red; 0: not drawn. */
  cells?(theme: T, values: CellValues): Uint32Array
  /** From the top to the bottom. */
  legend(theme: T): ThemeLegendItem[]
}

/** The look of objects that aren't drawn. */
export const unseen: ObjectStyle = Object.freeze({})

export interface ThemeLegendItem {
  title: string
  /** The colour of a class: a plain one for grids, else a sample of the layer's style takes it on. */
  color?: string
  /** What else a sample has beside the layer's style. */
  look?: ObjectStyle
  /** What it is drawn as, if not as the layer's objects are. */
  sample?: SampleKind
}
