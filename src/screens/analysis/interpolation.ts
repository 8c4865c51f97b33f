import { type InterpolationParams, OAnalyst } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'
import { words } from '@/language'
import { checkedNumber } from './components/checkedNumber'

const { InterpolationAlgorithmType: Algorithm, PixelFormat, SearchMode, VariogramMode } = OAnalyst

type Label = keyof LanguagePack['Analyst_Params']

/** A choice out of a list: what it is called and the engine's code for it. */
export interface Choice {
  label: Label
  value: number
}

export const methods = [
  { label: 'IDW', value: Algorithm.IDW },
  { label: 'SPLINE', value: Algorithm.RBF },
  { label: 'ORDINARY_KRIGING', value: Algorithm.KRIGING },
  { label: 'SIMPLE_KRIGING', value: Algorithm.SIMPLE_KRIGING },
  { label: 'UNIVERSAL_KRIGING', value: Algorithm.UNIVERSAL_KRIGING },
] as const

export const pixelFormats = [
  { label: 'UBIT1', value: PixelFormat.UBIT1 },
  { label: 'UBIT16', value: PixelFormat.UBIT16 },
  { label: 'UBIT32', value: PixelFormat.BIT32 },
  { label: 'SINGLE', value: PixelFormat.SINGLE },
  { label: 'DOUBLE', value: PixelFormat.DOUBLE },
] as const

const variable = { label: 'SEARCH_VARIABLE_LENGTH', value: SearchMode.KDTREE_FIXED_COUNT } as const
const fixed = { label: 'SEARCH_FIXED_LENGTH', value: SearchMode.KDTREE_FIXED_RADIUS } as const
const block = { label: 'SEARCH_BLOCK', value: SearchMode.QUADTREE } as const
export const searchModes = (method: Method) =>
  method === 'ORDINARY_KRIGING' ? [variable, fixed, block] : [variable, fixed]

export const semivariograms = [
  { label: 'SPHERICAL', value: VariogramMode.SPHERICAL },
  { label: 'EXPONENTIAL', value: VariogramMode.EXPONENTIAL },
  { label: 'GAUSSIAN', value: VariogramMode.GAUSSIAN },
] as const

export type Method = (typeof methods)[number]['label']
type SearchLabel = 'SEARCH_VARIABLE_LENGTH' | 'SEARCH_FIXED_LENGTH' | 'SEARCH_BLOCK'

/** The choices as a wheel takes them, in the language of now. */
export const asItems = <Each extends Choice>(choices: readonly Each[]) =>
  choices.map((choice) => ({ ...choice, key: words().Analyst_Params[choice.label] }))

/** A number that can be set: where it goes in the engine's record, its title, where it may lie, and how it begins. */
export interface NumberRow {
  name: Exclude<keyof InterpolationParams, 'type' | 'bounds' | 'searchMode'>
  title: keyof LanguagePack['Analyst_Labels']
  range?: string
  usual: number
  /** A small whole number that is stepped. */
  isCounted?: boolean
}

const anyCount = 2147483647
export const searchRows: Record<SearchLabel, readonly NumberRow[]> = {
  SEARCH_VARIABLE_LENGTH: [
    { name: 'searchRadius', title: 'MAX_RADIUS', range: '[0, )', usual: 0 },
    { name: 'expectedCount', title: 'SEARCH_POINT_COUNT', range: `[1, ${anyCount}]`, usual: 12 },
  ],
  SEARCH_FIXED_LENGTH: [
    { name: 'searchRadius', title: 'SEARCH_RADIUS_2', range: '[0, )', usual: 0 },
    { name: 'expectedCount', title: 'MIX_COUNT', range: '[2, 12]', usual: 12 },
  ],
  SEARCH_BLOCK: [
    { name: 'maxPointCountForInterpolation', title: 'MOST_INVOLVED', range: `[4, ${anyCount}]`, usual: 20 },
    { name: 'maxPointCountInNode', title: 'MOST_IN_BLOCK', range: `[1, ${anyCount}]`, usual: 5 },
  ],
}

const rotation: NumberRow = { name: 'rotation', title: 'ROTATION', range: '[0, 360]', usual: 0 }
const growth: readonly NumberRow[] = [
  { name: 'sill', title: 'SILL', usual: 0 },
  { name: 'range', title: 'RANGE', range: '[0, ]', usual: 0 },
  { name: 'nugget', title: 'NUGGET_EFFECT', usual: 0 },
]
export const methodRows: Record<Method, readonly NumberRow[]> = {
  IDW: [{ name: 'power', title: 'POWER', range: '[0, 100]', usual: 2 }],
  SPLINE: [
    { name: 'tension', title: 'TENSION', range: '[0, ]', usual: 40 },
    { name: 'smooth', title: 'SMOOTHNESS', range: '[0, 1]', usual: 0.1 },
  ],
  ORDINARY_KRIGING: [rotation, ...growth],
  SIMPLE_KRIGING: [rotation, { name: 'mean', title: 'MEAN', usual: 23 }, ...growth],
  UNIVERSAL_KRIGING: [
    rotation,
    { name: 'exponent', title: 'EXPONENT', range: '[1, 2]', usual: 1, isCounted: true },
    ...growth,
  ],
}

/** What was typed, by the names of the engine's record. What is missing is as usual. */
export type Typed = Partial<Record<NumberRow['name'], string>>

/** A text that is no number is 0 where any number may stand. What was emptied stays empty, and is as usual. */
export const endedNumber = (typed: string, { range, usual }: NumberRow): string =>
  checkedNumber(typed, range, String(usual)) || (typed && '0')

export const numbersOf = (rows: readonly NumberRow[], typed: Typed): Partial<InterpolationParams> =>
  Object.fromEntries(
    rows.map((row) => {
      const text = endedNumber(typed[row.name] ?? '', row)
      return [row.name, text === '' ? row.usual : Number(text)]
    }),
  )

/** Points in one line, or a single one, get some land around them. */
export function widened({ left, bottom, right, top }: InterpolationParams['bounds']) {
  const gap = Math.max(right - left, top - bottom) / 20 || 500
  const [across, up] = [right > left ? 0 : gap, top > bottom ? 0 : gap]
  return { left: left - across, bottom: bottom - up, right: right + across, top: top + up }
}

/** In units of the data: some hundred cells in each direction, and a length that is easily said. */
export function usualCell({ left, bottom, right, top }: InterpolationParams['bounds']): number {
  const exact = Math.max(right - left, top - bottom) / 250
  if (!(exact > 0)) return 500
  const power = 10 ** Math.floor(Math.log10(exact))
  const digit = [1, 2, 5, 10].find((each) => each * power >= exact * 0.999) ?? 10
  return Number((digit * power).toPrecision(1))
}

/** A grid of more cells is refused. */
const mostCells = 50_000_000
export const isTooFine = ({ left, bottom, right, top }: InterpolationParams['bounds'], cell: number) =>
  ((right - left) / cell) * ((top - bottom) / cell) > mostCells
