/*
 * Makes new layers with a theme from the terms that callers send. `sourceOf` finds the dataset, by
 * a layer of the map or by datasource and dataset name; a function for the kind of theme then
 * reads the data and builds the theme, and `add` puts the layer on top. `make` and `makeOrTell`
 * wrap this in two ways of reporting: the first rejects on failure, the second answers with a
 * result object. Terms that are left out get default values here.
 */
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { DataError } from '../data/DataError'
import type { DatasetInfo, DatasetRef } from '../data/types'
import { findLayer } from '../document/layerTree'
import { number } from '../document/lookValues'
import type { Session } from '../session'
import { documentOf } from '../session/place'
import { chosenScheme } from '../theme/chosenScheme'
import { colorSchemes } from '../theme/colorSchemes'
import { checkGrowth, usualGrowth } from '../theme/growth'
import { rangeClassesOf, valueClassesOf } from '../theme/makeClasses'
import { newLabel } from '../theme/newLabel'
import type { ThemeData } from '../theme/ThemeData'
import { themedLayer } from '../theme/themedLayer'
import { chosen, graphFormWords, growthWords, methodOf } from '../theme/themeWords'
import type { ObjectTheme, RangeClasses, Theme } from '../theme/types'
import { addDatasetLayer } from '../workspace/addLayer'

/** What callers say of a theme, by the names that the operations have for it. */
export type ThemeTerms = Readonly<Record<string, unknown>>

/**
 * What a theme is made from: `alias` goes into the new layer's link, `ref` is used to read data,
 * and `info` tells the type and whether there is a raster.
 */
interface Source {
  alias: string
  ref: DatasetRef
  info: DatasetInfo
}

/**
 * CAD datasets mix kinds of objects and may hold regions, so they are let through for dots. The
 * list of points below leaves them out.
 */
const regions: number[] = [DatasetType.REGION, DatasetType.REGION3D, DatasetType.RegionZ, DatasetType.CAD]
const points: number[] = [DatasetType.POINT, DatasetType.POINT3D, DatasetType.PointZ]

/** About the average, in two digits: there symbols have their usual size. */
function baseOf(values: Float64Array): number {
  // Infinite values and NaN would spoil the average. If nothing is left, the error also prevents a
  // division by 0.
  const known = values.filter(Number.isFinite)
  if (known.length === 0) throw new DataError('NoValues', 'There are no numbers to show')
  // Signs are dropped, so that values on both sides of 0 don't cancel out: -10 and 30 give 20. The
  // rounding then makes 1234 into 1200, and an average of 0 becomes a base of 1.
  const average = known.reduce((sum, value) => sum + Math.abs(value), 0) / known.length
  return Number(average.toPrecision(2)) || 1
}

/** New thematic layers, on top of the others. When one can't be made, the map stays as it was and the error's name says why. */
export function createThemeCreation(session: Session, values: ThemeData) {
  // A `LayerName` wins over `DatasourceAlias` and `DatasetName`. That is how the operations with
  // and without ByLayer in their names can share one function.
  const sourceOf = async (terms: ThemeTerms): Promise<Source> => {
    const { layer } = terms.LayerName
      ? findLayer(documentOf(session), String(terms.LayerName))
      : { layer: undefined }
    if (layer?.kind === 'group') throw new DataError('WrongKind', `"${layer.name}" is a group`)
    const alias = String(layer?.alias ?? terms.DatasourceAlias)
    const ref = await values.dataset(alias, String(layer?.dataset ?? terms.DatasetName))
    return { alias, ref, info: await session.data.dataset(ref) }
  }

  const add = (terms: ThemeTerms, themeOf: (terms: ThemeTerms, source: Source) => Promise<Theme>) =>
    values.whileWanted(
      async () => {
        // The theme is finished before the second function touches the map, so data that can't be
        // read or doesn't suit leaves no half-made layer behind.
        const source = await sourceOf(terms)
        return { ...source, theme: await themeOf(terms, source) }
      },
      ({ alias, ref, info, theme }) => {
        const link = { alias, server: ref.path, engineType: EngineType.PQB }
        addDatasetLayer(session, link, info, 'top', (layer) => themedLayer(layer, theme))
      },
    )

  const make =
    (themeOf: (terms: ThemeTerms, source: Source) => Promise<ObjectTheme>) => async (terms: ThemeTerms) => {
      // Rasters are refused before `themeOf` runs, as these themes look for fields of objects. The
      // failure goes on to the caller as a rejection.
      await add(terms, async (_, source) => {
        if (source.info.raster) throw new DataError('WrongKind', `"${source.ref.dataset}" has no objects`)
        return themeOf(terms, source)
      })
      return true
    }
  /** Answers a failure by its name in place of failing. */
  const makeOrTell =
    (themeOf: (terms: ThemeTerms, source: Source) => Promise<Theme>) => async (terms: ThemeTerms) => {
      // The `await` has to stay inside the `try`, or a rejection would get past the `catch`. A
      // heat map of regions, for example, answers `{ Result: false, Error: 'TypeError' }`. Rasters
      // aren't refused here, since the grid themes are made from them.
      try {
        await add(terms, themeOf)
        return { Result: true }
      } catch (error) {
        return { Result: false, Error: (error as Error).name }
      }
    }

  // Left to itself this makes 5 classes by method 0 in blues. Objects and grid cells share it, so
  // the defaults are the same for both.
  const rangesOf = (all: ArrayLike<number>, terms: ThemeTerms): RangeClasses =>
    rangeClassesOf(
      all,
      methodOf(terms.RangeMode) ?? 0,
      number(Number(terms.RangeParameter ?? 5)),
      chosenScheme('range', terms) ?? colorSchemes.range.FF_Blues,
    )
  const uniqueScheme = (terms: ThemeTerms) => chosenScheme('unique', terms) ?? colorSchemes.unique.BB_Green

  // Without `GraphExpressions` an empty list goes to `graphFields`, which settles the fields for
  // the chosen form. The growth is the usual one of that form, which lets a later change of form
  // replace it.
  const graph = make(async (terms, source) => {
    const names = Array.isArray(terms.GraphExpressions) ? terms.GraphExpressions : []
    const form = chosen(graphFormWords, terms.ThemeGraphType ?? 'THEME_GRAPH_PIE')
    const fields = await values.graphFields(source.ref, names, form)
    const scheme = chosenScheme('graph', terms) ?? colorSchemes.graph.DG_Common
    return { kind: 'graph', ...fields, form, growth: usualGrowth(form), size: 10, scheme }
  })
  const gridUnique = makeOrTell(async (terms, { ref, info }) => {
    const classes = valueClassesOf(await values.cells(ref), uniqueScheme(terms))
    // Names that the raster has for its values replace those of the classes. A raster without
    // classes gives an empty map, and the items stay as they are.
    const names = new Map(info.raster?.classes?.map(({ value, name }) => [value, name]))
    const items = classes.items.map((item) => {
      // A Map doesn't convert its keys, so a value kept as the text "3" has to become the number 3
      // to be found.
      const name = names.get(Number(item.value))
      return name ? { ...item, name } : item
    })
    return { kind: 'gridUnique', classes: { ...classes, items } }
  })
  const gridRange = makeOrTell(async (terms, { ref }) => ({
    kind: 'gridRange',
    classes: rangesOf((await values.cells(ref)).numbers, terms),
  }))

  return {
    createThemeUniqueMap: make(async (terms, source) => {
      const field = await values.field(source.ref, terms.UniqueExpression)
      const classes = valueClassesOf(await values.column(source.ref, field), uniqueScheme(terms))
      return { kind: 'unique', field, classes }
    }),
    createThemeRangeMap: make(async (terms, source) => {
      const field = await values.field(source.ref, terms.RangeExpression)
      return { kind: 'range', field, classes: rangesOf(await values.numbers(source.ref, field), terms) }
    }),
    createUniformThemeLabelMap: make(async (terms, source) => ({
      kind: 'label',
      label: newLabel(await values.field(source.ref, terms.LabelExpression), terms),
    })),
    createUniqueThemeLabelMap: make(async (terms, source) => {
      const field = await values.field(source.ref, terms.UniqueExpression)
      const classes = valueClassesOf(await values.column(source.ref, field), uniqueScheme(terms))
      // One field serves twice: it sorts the objects into classes and is the text of the label.
      return { kind: 'uniqueLabel', field, classes, label: newLabel(field, terms) }
    }),
    createRangeThemeLabelMap: make(async (terms, source) => {
      const field = await values.field(source.ref, terms.RangeExpression)
      const classes = rangesOf(await values.numbers(source.ref, field), terms)
      return { kind: 'rangeLabel', field, classes, label: newLabel(field, terms) }
    }),
    createDotDensityThemeMap: make(async (terms, source) => {
      if (!regions.includes(source.info.type))
        throw new DataError('NoRegions', 'Dots are scattered over regions')
      const field = await values.field(source.ref, terms.DotExpression)
      // The numbers themselves aren't used. The call is there for its failure, which stops the
      // theme before a layer is added.
      await values.numbers(source.ref, field)
      const value = number(Number(terms.Value ?? 20))
      return { kind: 'dotDensity', field, value, size: 1, symbol: 0, color: '#B3261E' }
    }),
    createGraduatedSymbolThemeMap: make(async (terms, source) => {
      const field = await values.field(source.ref, terms.GraSymbolExpression)
      const numbers = await values.numbers(source.ref, field)
      // Comes before the check of the growth, so a field without numbers fails with `NoValues`.
      const base = baseOf(numbers)
      const growth = chosen(growthWords, terms.GraduatedMode ?? 'LOGARITHM')
      checkGrowth(growth, numbers)
      return { kind: 'graduatedSymbol', field, base, growth, size: 5, symbol: 0, color: '#C8553D' }
    }),
    createThemeGraphMap: graph,
    createThemeGraphMapByLayer: graph,
    createThemeGridUniqueMap: gridUnique,
    createThemeGridUniqueMapByLayer: gridUnique,
    createThemeGridRangeMap: gridRange,
    createThemeGridRangeMapByLayer: gridRange,
    createHeatMap: makeOrTell(async (terms, { info }) => {
      if (!points.includes(info.type)) throw new TypeError('Heat maps are made of points')
      // Blur and weight are fractions here and are taken as they come, 0.8 staying 0.8. The
      // operations that change them later take percentages.
      return {
        kind: 'heat',
        radius: number(Number(terms.KernelRadius ?? 40)),
        blur: number(Number(terms.FuzzyDegree ?? 0.8)),
        weight: number(Number(terms.Intensity ?? 0.1)),
        scheme: chosenScheme('heatMap', terms) ?? colorSchemes.heatMap.ZA_Insights,
      }
    }),
  }
}
