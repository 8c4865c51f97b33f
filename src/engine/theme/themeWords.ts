/** What callers say for the choices that a theme has. */
import { RangeMode } from '../codes/RangeMode'
import type { TextStyle } from '../document/style'
import type { BackShape, ClassMethod, GraphForm, Growth } from './types'

/**
 * Puts the same start before every key: 'THEME_GRAPH_' with BAR3D gives THEME_GRAPH_BAR3D, which
 * stands for 'bar3d'.
 */
const named = <T>(start: string, ends: Record<string, T>): Record<string, T> =>
  Object.fromEntries(Object.entries(ends).map(([end, value]) => [start + end, value]))

export const graphFormWords = named<GraphForm>('THEME_GRAPH_', {
  AREA: 'area',
  STEP: 'step',
  LINE: 'line',
  POINT: 'point',
  BAR: 'bar',
  BAR3D: 'bar3d',
  PIE: 'pie',
  PIE3D: 'pie3d',
  ROSE: 'rose',
  ROSE3D: 'rose3d',
  STACK_BAR: 'stackBar',
  STACK_BAR3D: 'stackBar3d',
  RING: 'ring',
})

/**
 * Two families of words share these ends, so both are built from here.
 */
const growthEnds = { CONS_KEY: 'constant', LOG_KEY: 'logarithm', SQUARE_KEY: 'squareRoot' } as const

export const growthWords: Record<string, Growth> = {
  LOGARITHM: 'logarithm',
  ...named('THEME_GRAPH_GRADUATEDMODE_', growthEnds),
  ...named('THEME_GRADUATED_SYMBOL_GRADUATEDMODE_', growthEnds),
}

/**
 * NONE is understood alone as well as with the long start.
 */
export const backShapeWords: Record<string, BackShape> = {
  NONE: 'none',
  ...named<BackShape>('MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_', {
    NONE: 'none',
    DIAMOND: 'diamond',
    ROUNDRECT: 'roundRect',
    RECT: 'rect',
    ELLIPSE: 'ellipse',
    TRIANGLE: 'triangle',
  }),
}

/** Anything else said for a font is the name of its family. */
export const faceWords = named<keyof TextStyle>('MAP_THEME_PARAM_UNIFORMLABEL_FONT_', {
  BOLD: 'bold',
  ITALIC: 'italic',
  UNDERLINE: 'underline',
  STRIKEOUT: 'strikeout',
  SHADOW: 'shadow',
  OUTLINE: 'outline',
})

/** Beside their codes. */
const methodWords = named<ClassMethod>('MAP_THEME_PARAM_RANGE_MODE_', {
  EQUALINTERVAL: RangeMode.EQUALINTERVAL,
  SQUAREROOT: RangeMode.SQUAREROOT,
  LOGARITHM: RangeMode.LOGARITHM,
})

/**
 * Looks up own keys alone, so that a word like "toString", which every object inherits, is refused
 * like any other unknown one. The word may be of any type and is compared as a string.
 */
export function chosen<T>(words: Readonly<Record<string, T>>, word: unknown): T {
  if (!Object.hasOwn(words, String(word))) throw new Error(`"${word}" can't be chosen here`)
  return words[String(word)]!
}

/**
 * Takes a mode's code, as a number or in digits, or its word. A word becomes NaN, which equals no
 * code, and so goes on to `chosen`, which throws if it doesn't know it. Since 0 is a mode too,
 * `??` must not become `||`. Undefined stays undefined, so a caller can tell that nothing was
 * said.
 */
export function methodOf(word: unknown): ClassMethod | undefined {
  if (word === undefined) return undefined
  return Object.values(RangeMode).find((mode) => mode === Number(word)) ?? chosen(methodWords, word)
}
