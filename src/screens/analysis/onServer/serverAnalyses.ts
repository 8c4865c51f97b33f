/*
 * Describes the analyses of a GIS server as tables, and turns what the user set into the order for
 * it. An entry of serverAnalyses lists row names; a row is a choice, a number, or one of 'weight',
 * 'pairs' and 'bounds'. serverOrder walks those names and takes the part for each from `choices`,
 * `numbers` and the ServerParameters. Choices and numbers that aren't set get their usual value,
 * empty weights and pairs are left out, and empty bounds are sent as they are.
 */
import { OAnalyst } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'
import { checkedNumber } from '../components/checkedNumber'

type Title = keyof LanguagePack['Analyst_Labels']
type Label = keyof LanguagePack['Analyst_Params']
type Option = readonly [label: Label, code: string | number]

/** What is chosen out of a list, by its name in the order for the server. The first option is the usual one. */
export const choices = {
  analystMethod: {
    title: 'ANALYSIS_METHOD',
    options: [
      ['SIMPLE_DENSITY_ANALYSIS', 0],
      ['KERNEL_DENSITY_ANALYSIS', 1],
    ],
  },
  aggregateType: {
    title: 'AGGREGATE_TYPE',
    options: [
      ['AGGREGATE_WITH_GRID', 'SUMMARYMESH'],
      ['AGGREGATE_WITH_REGION', 'SUMMARYREGION'],
    ],
  },
  meshType: {
    title: 'Mesh_Type',
    options: [
      ['QUADRILATERAL_MESH', 0],
      ['HEXAGONAL_MESH', 1],
    ],
  },
  areaUnit: {
    title: 'AREA_UNIT',
    options: [
      ['SQUARE_MILE', 'SquareMile'],
      ['SQUARE_METER', 'SquareMeter'],
      ['SQUARE_KILOMETER', 'SquareKiloMeter'],
      ['HECTARE', 'Hectare'],
      ['ARE', 'Are'],
      ['ACRE', 'Acre'],
      ['SQUARE_FOOT', 'SquareFoot'],
      ['SQUARE_YARD', 'SquareYard'],
    ],
  },
  rangeMode: {
    title: 'INTERVAL_MODE',
    options: [
      ['EQUIDISTANT_INTERVAL', 'EQUALINTERVAL'],
      ['LOGARITHMIC_INTERVAL', 'LOGARITHM'],
      ['QUANTILE_INTERVAL', 'QUANTILE'],
      ['SQUARE_ROOT_INTERVAL', 'SQUAREROOT'],
      ['STANDARD_DEVIATION_INTERVAL', 'STDDEVIATION'],
    ],
  },
  colorGradientType: {
    title: 'COLOR_GRADIENT',
    options: [
      ['GREEN_ORANGE_PURPLE_GRADIENT', 'GREENORANGEVIOLET'],
      ['GREEN_ORANGE_RED_GRADIENT', 'GREENORANGERED'],
      ['RAINBOW_COLOR', 'RAINBOW'],
      ['SPECTRAL_GRADIENT', 'SPECTRUM'],
      ['TERRAIN_GRADIENT', 'TERRAIN'],
    ],
  },
} as const satisfies Record<string, { title: Title; options: readonly Option[] }>

/** How the values of one field are summed up. */
export const statistics = [
  ['MAX', 'max'],
  ['MIN', 'min'],
  ['AVERAGE', 'average'],
  ['SUM', 'sum'],
  ['VARIANCE', 'variance'],
  ['STANDARD_DEVIATION', 'stdDeviation'],
] as const satisfies readonly Option[]

/**
 * `usual` is used when nothing was typed, and `range` is handed to checkedNumber as text. The keys
 * are the names in the order, so renaming one changes what is sent.
 */
export const numbers = {
  meshSize: { title: 'MESH_SIZE', usual: 30, range: '(0, )', isLength: true },
  radius: { title: 'SEARCH_RADIUS', usual: 300, range: '(0, )', isLength: true },
  numericPrecision: { title: 'NUMERIC_PRECISION', usual: 1, range: '[0, ]', isLength: false },
  rangeCount: { title: 'NUMBER_OF_SEGMENTS', usual: 0, range: '[0, ]', isLength: false },
} as const satisfies Record<string, { title: Title; usual: number; range: string; isLength: boolean }>

export type ChoiceName = keyof typeof choices
export type NumberName = keyof typeof numbers
/** "weight": fields alone; "pairs": each with its statistic. */
export type RowName = ChoiceName | NumberName | 'weight' | 'pairs' | 'bounds'

/**
 * Together with isNumber this sorts the row names: 'weight', 'pairs' and 'bounds' are in neither
 * table. hasOwn keeps inherited names such as 'toString' out.
 */
export const isChoice = (name: RowName): name is ChoiceName => Object.hasOwn(choices, name)
export const isNumber = (name: RowName): name is NumberName => Object.hasOwn(numbers, name)

export type WeightPair = readonly [field: string, statistic: (typeof statistics)[number][1]]

/** What was set. All that is missing is as usual. */
export interface ServerParameters {
  chosen: Partial<Record<ChoiceName, string | number>>
  /**
   * Texts as they were typed, so an unfinished entry can be kept; serverOrder turns them into
   * numbers.
   */
  typed: Partial<Record<NumberName, string>>
  weight: readonly string[]
  pairs: readonly WeightPair[]
  /** Left, down, right and up, or nothing for all that there is. */
  bounds: readonly number[]
}

/**
 * One shared object: to set something, make a copy as in `{ ...usualParameters, typed }`, or the
 * defaults change for all who use them.
 */
export const usualParameters: ServerParameters = { chosen: {}, typed: {}, weight: [], pairs: [], bounds: [] }

/** The analyses that a GIS server does, and what can be set for each. */
export const serverAnalyses = [
  {
    type: 1,
    key: 'DENSITY',
    icon: 'analysis_online_density',
    run: OAnalyst.densityOnline,
    parameters: ['analystMethod', 'meshType', 'weight', 'bounds', 'meshSize', 'radius', 'areaUnit'],
    look: ['rangeMode', 'rangeCount', 'colorGradientType'],
  },
  {
    type: 2,
    key: 'AGGREGATE_POINTS_ANALYSIS',
    icon: 'analysis_online_aggregate',
    run: OAnalyst.aggregatePointsOnline,
    parameters: ['aggregateType', 'meshType', 'bounds', 'meshSize', 'pairs'],
    look: ['numericPrecision', 'rangeMode', 'rangeCount', 'colorGradientType'],
  },
] as const satisfies readonly {
  type: number
  key: keyof LanguagePack['Analyst_Methods']
  icon: string
  run: typeof OAnalyst.densityOnline
  parameters: readonly RowName[]
  look: readonly RowName[]
}[]

/**
 * Nothing chosen, or a code that isn't among the options, gives the first option. The comparison
 * is strict: for meshType the number 1 finds HEXAGONAL_MESH, but the text '1' falls back to
 * QUADRILATERAL_MESH.
 */
export const optionOf = (name: ChoiceName, { chosen }: ServerParameters): Option => {
  const options: readonly Option[] = choices[name].options
  return options.find(([, code]) => code === chosen[name]) ?? options[0]!
}

/** What the server is asked for. */
export function serverOrder(
  { parameters, look }: { parameters: readonly RowName[]; look: readonly RowName[] },
  datasetName: string,
  set: ServerParameters,
): Record<string, unknown> {
  const { weight, pairs, bounds } = set
  const partFor = (name: RowName): Record<string, unknown> => {
    if (isChoice(name)) return { [name]: optionOf(name, set)[1] }
    if (isNumber(name)) {
      const { range, usual } = numbers[name]
      // `||` treats an empty text like a missing one: for meshSize, '' and undefined both become
      // '30' and end as the number 30.
      return { [name]: Number(checkedNumber(set.typed[name] || String(usual), range, String(usual))) }
    }
    if (name === 'bounds') return { bounds }
    if (name === 'weight') return weight.length ? { weight: weight.join(',') } : {}
    // Only 'pairs' gets this far. [['population', 'sum'], ['income', 'stdDeviation']] becomes
    // 'population,income' and 'sum,stdDeviation'; a statistic belongs to the field at the same
    // place, so both texts must keep one order.
    const [fields, modes] = [0, 1].map((place) => pairs.map((pair) => pair[place]).join(','))
    return pairs.length ? { weight: fields, statisticModes: modes } : {}
  }
  // Parts are merged from left to right and a later key wins. 'weight' and 'pairs' both write
  // `weight`, so an analysis that listed both would lose one of them.
  return Object.assign({ datasetName, meshSizeUnit: 'Meter' }, ...[...parameters, ...look].map(partFor))
}
