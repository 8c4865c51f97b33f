/*
 * Writes themes into a map's XML and reads them back, with the `kind` attribute choosing the shape
 * by which the other members are handled. Two variants are made from one function, so that a layer
 * of objects can't be given a theme for grids, nor the reverse.
 */
import { type Kind, readRecord, type Shape, writeRecord } from '../document/shape'
import { damaged } from '../document/xml'
import { themeKinds } from './themeKinds'
import type { GridTheme, ObjectTheme, Theme, ThemeKindName } from './types'

/** An element that says its kind in an attribute. */
function among<T extends Theme>(isTaken: (kind: string) => boolean): Kind<T> {
  return {
    // `kind` is in no shape, so it is taken off before the record is written and put among the
    // attributes afterwards.
    write({ kind, ...theme }, name, into) {
      const { attributes, ...element } = writeRecord(theme, shapeOf(kind), name)
      into.children.push({ ...element, attributes: { kind, ...attributes } })
    },
    read(name, from) {
      const element = from.children.find((child) => child.name === name)
      const { kind = '', ...attributes } = element?.attributes ?? {}
      // A missing element leaves the kind empty and ends here too. The check has to come before
      // `shapeOf`, which takes the name on trust.
      if (!element || !Object.hasOwn(themeKinds, kind) || !isTaken(kind))
        throw damaged(`a <${from.name}> can't have a theme of the kind "${kind}"`)
      return { ...readRecord({ ...element, attributes }, shapeOf(kind as ThemeKindName)), kind } as T
    },
  }
}

const shapeOf = (kind: ThemeKindName) => themeKinds[kind].shape as Shape<Record<string, unknown>>

/**
 * The name alone decides, so a new kind for grids has to start with "grid" and no other may.
 */
const isOfGrids = (kind: string) => kind.startsWith('grid')
export const gridTheme = among<GridTheme>(isOfGrids)
export const objectTheme = among<ObjectTheme>((kind) => !isOfGrids(kind))
