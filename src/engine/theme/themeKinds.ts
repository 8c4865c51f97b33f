/*
 * Gathers the theme kinds in one table under their names and answers what other code asks of a
 * theme without knowing its kind. A theme's `kind` is the key into the table, and the entry found
 * there does the work.
 */
import type { MapLayer } from '../document/types'
import { dotDensity } from './dotDensity'
import { graduatedSymbol } from './graduatedSymbol'
import { graph } from './graph'
import { gridRange } from './gridRange'
import { gridUnique } from './gridUnique'
import { heat } from './heat'
import { label } from './label'
import { range } from './range'
import { rangeLabel } from './rangeLabel'
import type { ThemeKind } from './ThemeKind'
import type { Theme, ThemeKindName, ThemeOf } from './types'
import { unique } from './unique'
import { uniqueLabel } from './uniqueLabel'

/**
 * A name without an entry, or with the entry of another theme type, doesn't compile.
 */
export type KindTable = { readonly [Name in ThemeKindName]: ThemeKind<ThemeOf<Name>> }

export const themeKinds: KindTable = {
  unique,
  range,
  label,
  uniqueLabel,
  rangeLabel,
  graph,
  dotDensity,
  graduatedSymbol,
  heat,
  gridUnique,
  gridRange,
}

/**
 * Looking up a union of names gives a union of kinds, whose methods accept no theme in common; the
 * cast ties the entry back to the theme's own type.
 */
export const kindOf = <T extends Theme>({ kind }: T) => themeKinds[kind] as unknown as ThemeKind<T>

/** Whether the objects themselves are drawn, not only what a theme says of them. */
export function showsObjects(theme: Theme | undefined): boolean {
  const kind = theme && kindOf(theme)
  // Without a theme this is true. `range` only gives looks, so its objects are drawn; `rangeLabel`
  // has `paint`, so they aren't.
  return !(kind?.paint || kind?.paintCounts)
}

/**
 * A label theme may take its colour and its words from the same field, which is then asked for
 * once.
 */
export const fieldsOf = (theme: Theme | undefined): string[] =>
  theme ? [...new Set(kindOf(theme).fields(theme))] : []

export const themeOf = (layer: MapLayer): Theme | undefined =>
  layer.kind === 'vector' || layer.kind === 'raster' ? layer.theme : undefined
