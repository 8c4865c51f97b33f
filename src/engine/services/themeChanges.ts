/*
 * Reads and changes the themes that layers already have. An operation gets one object of named
 * terms; `find` looks up the layer and refuses a theme of the wrong kind, then `read` answers from
 * the theme or `change` works out which parts of it are to be replaced. A change has two steps:
 * the first may wait for data, the second merges the parts into the document at once. The helpers
 * in between build such changes for one setting, for classes, labels or graphs, and the returned
 * object binds them to the names that callers use.
 */
import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import { changeLayer, findLayer, withProperties } from '../document/layerTree'
import { colorOf, held, number } from '../document/lookValues'
import type { MapLayer } from '../document/types'
import type { MapSession } from '../session'
import { documentOf } from '../session/place'
import { chosenScheme } from '../theme/chosenScheme'
import { type ClassItem, rangeItems, valueItems, withRangeItems, withValueItems } from '../theme/classItems'
import { checkGrowth, usualGrowth } from '../theme/growth'
import { rangeClassesOf, recolored, valueClassesOf } from '../theme/makeClasses'
import type { ThemeData } from '../theme/ThemeData'
import { themeOf } from '../theme/themeKinds'
import { backShapeWords, chosen, faceWords, graphFormWords, growthWords, methodOf } from '../theme/themeWords'
import type { Growth, Label, RangeClasses, ThemeKindName, ThemeOf } from '../theme/types'
import type { ThemeTerms } from './themeCreation'

/** The left end of a slider stands for the least there can be. */
const above0 = (value: unknown) => held(Number(value), 0, 1e12) || 1
/**
 * Percent to fraction: 25 becomes 0.25. The getters for blur and weight multiply by 100 and round,
 * so callers get their percentage back.
 */
const share = (percent: unknown) => held(Number(percent), 0, 100) / 100

/** What callers set by one value alone, and what it is in the theme. */
const settings = {
  // A key is the name of the term that callers send, the result is the part of the theme it sets.
  // The two names can differ: `MaxValue` of a graph is kept as `size`, and `getGraphMaxValue`
  // reads it from there.
  Value: (value: unknown) => ({ value: above0(value) }),
  BaseValue: (value: unknown) => ({ base: above0(value) }),
  SymbolSize: (value: unknown) => ({ size: above0(value) }),
  SymbolID: (value: unknown) => ({ symbol: number(Number(value)) }),
  LineColor: (value: unknown) => ({ color: colorOf(String(value)) }),
  GraduatedMode: (value: unknown) => ({ growth: chosen(growthWords, value) }),
  MaxValue: (value: unknown) => ({ size: held(Number(value), 1, 20) }),
  Radius: (value: unknown) => ({ radius: held(Number(value), 1, 50) }),
  FuzzyDegree: (value: unknown) => ({ blur: share(value) }),
  MaxColorWeight: (value: unknown) => ({ weight: share(value) }),
}

/**
 * These get the present label as well, because `style` is replaced as a whole: whatever isn't
 * copied from the old style would be lost.
 */
const labelSettings = {
  FontName: (value: unknown, { style }: Label) => {
    // One term carries two things. A word for a face, such as bold, toggles that face; anything
    // else is taken as the name of a font.
    const face = faceWords[String(value)]
    return { style: { ...style, ...(face ? { [face]: !style[face] } : { font: String(value) }) } }
  },
  FontSize: (value: unknown, { style }: Label) => ({ style: { ...style, size: held(Number(value), 1, 20) } }),
  // The value is a turn added to the present angle, not a new angle: 350 and a turn of 20 give 370
  // % 360 = 10. A negative sum keeps its sign, so 10 and -20 give -10. The key must match the term
  // that callers send, letter for letter.
  Rotaion: (value: unknown, { style }: Label) => ({
    style: { ...style, angle: (style.angle + number(Number(value))) % 360 },
  }),
  Color: (value: unknown, { style }: Label) => ({ style: { ...style, color: colorOf(String(value)) } }),
  LabelBackShape: (value: unknown) => ({ back: chosen(backShapeWords, value) }),
}

/**
 * The kinds of theme that carry a `label`. What is set on a label works for these three alike.
 */
const labels = ['label', 'uniqueLabel', 'rangeLabel'] as const

/** Reads and changes the themes of layers. A change that can't be made leaves the layer as it was; the error's name says why. */
export function createThemeChanges(session: MapSession, values: ThemeData) {
  // The cast at the end rests on the check before it: the theme's kind is one of `kinds`. Ruling
  // out groups there also lets `change` read `alias` and `dataset` from the layer.
  const find = <Name extends ThemeKindName>({ LayerName }: ThemeTerms, kinds: readonly Name[]) => {
    const { layer, path } = findLayer(documentOf(session), String(LayerName))
    const theme = themeOf(layer)
    if (!theme || layer.kind === 'group' || !kinds.some((kind) => kind === theme.kind))
      throw new DataError('WrongKind', `"${layer.name}" has no theme of the kind ${kinds.join(' or ')}`)
    return { layer, path, theme: theme as ThemeOf<Name> }
  }

  // Looks the layer up at every call, so the answer comes from the document as it is now. As the
  // function is async, a wrong kind reaches the caller as a rejected promise.
  const read =
    <Name extends ThemeKindName, T>(kinds: readonly Name[], get: (theme: ThemeOf<Name>) => T) =>
    async (terms: ThemeTerms) =>
      get(find(terms, kinds).theme)

  /** While a finger still looks for a value, each one it passes is a `trial`. False: this can't be taken. */
  const change =
    <Name extends ThemeKindName>(
      kinds: readonly Name[],
      how: (
        theme: ThemeOf<Name>,
        terms: ThemeTerms,
        dataset: () => Promise<DatasetRef>,
      ) => Parts<Name> | Promise<Parts<Name>>,
    ) =>
    (terms: ThemeTerms, trial?: boolean) =>
      values.whileWanted(
        async () => {
          // This step may wait for data while the document moves on. So it hands over the path,
          // the kind and the new parts, not a finished layer.
          const { layer, path, theme } = find(terms, kinds)
          // A function and not a value, so that a change which needs no data, such as another
          // colour, doesn't ask for the dataset.
          const dataset = () => values.dataset(layer.alias, layer.dataset)
          return { path, kind: theme.kind, parts: await how(theme, terms, dataset) }
        },
        ({ path, kind, parts }) => {
          if (!parts) return false
          // Takes the theme anew from the layer as it is at this moment and merges the parts into
          // that one. If the layer has got a theme of another kind in the meantime, it is left
          // alone.
          const changed = (now: MapLayer): MapLayer => {
            const present = themeOf(now)
            return present?.kind === kind
              ? withProperties(now, { theme: withProperties(present, parts as object) } as Partial<MapLayer>)
              : now
          }
          session.change((document) => changeLayer(document, path, changed), { trial })
          return true
        },
      )

  // Converts the terms that are there and skips the others: `{ SymbolSize: 4 }` gives `{ size: 4
  // }`, no known term gives an empty object. A key that is present with the value undefined counts
  // as given.
  const given = (terms: ThemeTerms, keys: readonly (keyof typeof settings)[]) =>
    Object.assign({}, ...keys.filter((key) => key in terms).map((key) => settings[key](terms[key])))
  const set = (kind: 'graph' | 'heat', key: keyof typeof settings) =>
    change([kind], (_, terms) => given(terms, [key]))
  /** Symbols that tell of one field, which callers name by `expression`. */
  const setSymbols = (
    kind: 'dotDensity' | 'graduatedSymbol',
    expression: string,
    ...keys: (keyof typeof settings)[]
  ) =>
    change([kind], async (theme, terms, dataset) => {
      // Size, symbol and colour need no data and return early. A new field or a new growth does:
      // the two have to suit each other, so when one of them changes it is checked together with
      // the present other one.
      const parts = given(terms, keys)
      if (terms[expression] === undefined && !parts.growth) return parts
      const ref = await dataset()
      const field = await values.field(ref, terms[expression] ?? theme.field)
      const growth: Growth | undefined = 'growth' in theme ? (parts.growth ?? theme.growth) : undefined
      // Read for dots too, though they have no growth to check: if the numbers can't be had, the
      // change fails before anything is written.
      const numbers = await values.numbers(ref, field)
      if (growth) checkGrowth(growth, numbers)
      return { field, ...parts }
    })
  // The label is merged here, since `change` replaces the parts of a theme whole; without the
  // spread a new colour would drop the label's field.
  const setLabel = (key: keyof typeof labelSettings) =>
    change(labels, ({ label }, terms) => ({ label: { ...label, ...labelSettings[key](terms[key], label) } }))

  // `kind` names the theme and `family` the set of colour schemes, which differ for heat maps.
  // Terms that name no scheme leave the present one.
  const recolor = (kind: 'graph' | 'heat', family: 'graph' | 'heatMap') =>
    change([kind], ({ scheme }, terms) => ({ scheme: chosenScheme(family, terms) ?? scheme }))

  const changeValues = (kind: 'unique' | 'uniqueLabel') =>
    change([kind], async ({ classes }, terms, dataset) => {
      const scheme = chosenScheme('unique', terms)
      // Without a new field the classes stay and are merely recoloured. If no scheme is named
      // either, this is undefined and the operation answers false.
      if (terms.UniqueExpression === undefined) return scheme && { classes: recolored(classes, scheme) }
      const ref = await dataset()
      const field = await values.field(ref, terms.UniqueExpression)
      // Another field means other values, so the classes are built anew, and names or colours set
      // by hand go with the old ones. The present scheme stays unless another is named.
      return { field, classes: valueClassesOf(await values.column(ref, field), scheme ?? classes.scheme) }
    })

  /** Another colour alone leaves the bounds as they are, and asks for no data. */
  const ranged = async (
    classes: RangeClasses,
    terms: ThemeTerms,
    numbers: () => Promise<ArrayLike<number>>,
  ): Promise<RangeClasses> => {
    const scheme = chosenScheme('range', terms)
    const { RangeExpression, RangeMode, RangeParameter } = terms
    if (RangeExpression === undefined && RangeMode === undefined && RangeParameter === undefined)
      return scheme ? recolored(classes, scheme) : classes
    // What isn't named comes from the present classes. If a theme with 6 classes gets a
    // `RangeMode` alone, 6 classes are asked for again by the new method. `??` matters here, as 0
    // is a method too and must not count as missing.
    const mode = methodOf(RangeMode) ?? classes.mode
    const count = number(Number(RangeParameter ?? classes.items.length))
    return rangeClassesOf(await numbers(), mode, count, scheme ?? classes.scheme)
  }
  const changeRanges = (kind: 'range' | 'rangeLabel') =>
    change([kind], async (theme, terms, dataset) => {
      const field =
        terms.RangeExpression === undefined
          ? theme.field
          : await values.field(await dataset(), terms.RangeExpression)
      // The numbers are passed as a function, which `ranged` calls when the bounds have to be
      // worked out anew. `field` is settled before, so they come from the new field if one is
      // named.
      const classes = await ranged(theme.classes, terms, async () => values.numbers(await dataset(), field))
      return { field, classes }
    })

  // Serves both a change of fields and a change of form. What isn't named is taken from the theme,
  // and the fields go through `graphFields` again even if the form alone is new. A growth equal to
  // the usual one of the old form counts as not chosen and follows the new form.
  const changeGraph = change(['graph'], async (theme, terms, dataset) => {
    const ref = await dataset()
    const names = Array.isArray(terms.GraphExpressions) ? terms.GraphExpressions : theme.fields
    const form =
      terms.ThemeGraphType === undefined ? theme.form : chosen(graphFormWords, terms.ThemeGraphType)
    // A growth that somebody has chosen stays.
    const growth = theme.growth === usualGrowth(theme.form) ? usualGrowth(form) : theme.growth
    return { form, growth, ...(await values.graphFields(ref, names, form)) }
  })

  const listRanges = (kind: 'range' | 'rangeLabel') => read([kind], ({ classes }) => rangeItems(classes))
  const listValues = (kind: 'unique' | 'uniqueLabel') => read([kind], ({ classes }) => valueItems(classes))
  // Anything but an array counts as an empty list. The entries aren't checked here; that is left
  // to `withRangeItems` and `withValueItems`.
  const itemsIn = ({ RangeList }: ThemeTerms) => (Array.isArray(RangeList) ? (RangeList as ClassItem[]) : [])
  const takeRanges = (kind: 'range' | 'rangeLabel') =>
    change([kind], (theme, terms) => {
      // No classes come back if the list can't be taken. Then the parts are undefined and `change`
      // answers false, with the document untouched.
      const classes = withRangeItems(theme.classes, itemsIn(terms))
      return classes && { classes }
    })
  const takeValues = (kind: 'unique' | 'uniqueLabel') =>
    change([kind], (theme, terms) => {
      const classes = withValueItems(theme.classes, itemsIn(terms))
      return classes && { classes }
    })

  // Several names lead to the same work, because the terms and not the name decide what changes:
  // `setRangeColorScheme` takes a `RangeMode` as well.
  return {
    modifyThemeUniqueMap: changeValues('unique'),
    setUniqueColorScheme: changeValues('unique'),
    setUniqueLabelExpression: changeValues('uniqueLabel'),
    setUniqueLabelColorScheme: changeValues('uniqueLabel'),
    modifyThemeRangeMap: changeRanges('range'),
    setRangeExpression: changeRanges('range'),
    setRangeColorScheme: changeRanges('range'),
    modifyThemeLabelRangeMap: changeRanges('rangeLabel'),
    setRangeLabelExpression: changeRanges('rangeLabel'),
    setRangeLabelColorScheme: changeRanges('rangeLabel'),
    modifyThemeGridUniqueMap: change(['gridUnique'], ({ classes }, terms) => {
      // Cells have no field to choose, so the colours are what can change. Without a scheme the
      // classes go back as they are, and the answer is still true.
      const scheme = chosenScheme('unique', terms)
      return { classes: scheme ? recolored(classes, scheme) : classes }
    }),
    modifyThemeGridRangeMap: change(['gridRange'], async ({ classes }, terms, dataset) => ({
      classes: await ranged(classes, terms, async () => (await values.cells(await dataset())).numbers),
    })),

    setUniformLabelExpression: change(labels, async ({ label }, terms, dataset) => ({
      label: { ...label, field: await values.field(await dataset(), terms.LabelExpression) },
    })),
    setUniformLabelBackShape: setLabel('LabelBackShape'),
    setUniformLabelColor: setLabel('Color'),
    setUniformLabelBackColor: change(labels, ({ label }, terms) => ({
      label: { ...label, backColor: colorOf(String(terms.Color)) },
    })),
    setLabelFontName: setLabel('FontName'),
    setLabelFontSize: setLabel('FontSize'),
    setLabelRotation: setLabel('Rotaion'),

    modifyDotDensityThemeMap: setSymbols(
      'dotDensity',
      'DotExpression',
      ...(['Value', 'SymbolSize', 'SymbolID', 'LineColor'] as const),
    ),
    modifyGraduatedSymbolThemeMap: setSymbols(
      'graduatedSymbol',
      'GraSymbolExpression',
      ...(['BaseValue', 'GraduatedMode', 'SymbolSize', 'SymbolID', 'LineColor'] as const),
    ),
    setThemeGraphExpressions: changeGraph,
    setThemeGraphType: changeGraph,
    setThemeGraphGraduatedMode: set('graph', 'GraduatedMode'),
    setThemeGraphColorScheme: recolor('graph', 'graph'),
    setGraphMaxValue: set('graph', 'MaxValue'),
    setHeatMapColorScheme: recolor('heat', 'heatMap'),
    setHeatMapRadius: set('heat', 'Radius'),
    setHeatMapFuzzyDegree: set('heat', 'FuzzyDegree'),
    setHeatMapMaxColorWeight: set('heat', 'MaxColorWeight'),

    getUniqueExpression: read(['unique'], ({ field }) => field),
    getRangeExpression: read(['range'], ({ field }) => field),
    getUniformLabelExpression: read(labels, ({ label }) => label.field),
    getUniqueLabelExpression: read(['uniqueLabel'], ({ field }) => field),
    getRangeLabelExpression: read(['rangeLabel'], ({ field }) => field),
    getDotDensityExpression: read(['dotDensity'], ({ field }) => field),
    getGraduatedSymbolExpress: read(['graduatedSymbol'], ({ field }) => field),
    getGraphExpressions: read(['graph'], ({ fields }) => ({ list: fields })),
    getRangeCount: read(['range', 'rangeLabel'], ({ classes }) => classes.items.length),
    getGridRangeCount: read(['gridRange'], ({ classes }) => classes.items.length),
    getLabelFontSize: read(labels, ({ label }) => label.style.size),
    getDotDensityValue: read(['dotDensity'], ({ value }) => value),
    getDotDensityDotSize: read(['dotDensity'], ({ size }) => size),
    getGraduatedSymbolValue: read(['graduatedSymbol'], ({ base }) => base),
    getGraduatedSymbolSize: read(['graduatedSymbol'], ({ size }) => size),
    getGraphMaxValue: read(['graph'], ({ size }) => size),
    getHeatMapRadius: read(['heat'], ({ radius }) => radius),
    getHeatMapFuzzyDegree: read(['heat'], ({ blur }) => Math.round(blur * 100)),
    getHeatMapMaxColorWeight: read(['heat'], ({ weight }) => Math.round(weight * 100)),

    getRangeList: listRanges('range'),
    getRangeLabelList: listRanges('rangeLabel'),
    getUniqueList: listValues('unique'),
    getUniqueLabelList: listValues('uniqueLabel'),
    setCustomThemeRange: takeRanges('range'),
    setCustomRangeLabel: takeRanges('rangeLabel'),
    setCustomThemeUnique: takeValues('unique'),
    setCustomUniqueLabel: takeValues('uniqueLabel'),
  }
}

/** False in place of parts: nothing can be changed so. */
type Parts<Name extends ThemeKindName> = Partial<ThemeOf<Name>> | undefined
