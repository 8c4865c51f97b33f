import { ColorGradientType } from '@/engine/codes/ColorGradientType'
import { RangeMode } from '@/engine/codes/RangeMode'
import { DataError } from '@/engine/data/DataError'
import { rampOf } from '@/engine/theme/rampOf'
import type { ClassMethod, ColorScheme } from '@/engine/theme/types'
import type { Summary } from './Summary'

export type Statistic = Exclude<keyof Summary, 'add'>

/** What somebody wants to know. Lengths are in metres of the ground. */
export interface AnalysisOrder {
  /** Each makes a map of its own. Without a field, points are counted. */
  columns: { field?: string; statistic: Statistic }[]
  /** Left, bottom, right and top in degrees. */
  bounds?: [number, number, number, number]
  isHexagonal: boolean
  meshSize: number
  /** Points are summed up in regions that lie beside them. */
  isInRegions: boolean
  radius: number
  /** Near points count more than far ones. */
  isBell: boolean
  /** Square metres by which density is told. */
  area: number
  /** Digits after the point. */
  precision: number
  mode: ClassMethod
  classes: number
  scheme: ColorScheme
}

const areas: Record<string, number> = {
  SquareMile: 2_589_988.110336,
  SquareMeter: 1,
  SquareKiloMeter: 1e6,
  Hectare: 1e4,
  Are: 100,
  Acre: 4046.8564224,
  SquareFoot: 0.09290304,
  SquareYard: 0.83612736,
}
const statistics: readonly string[] = ['max', 'min', 'average', 'sum', 'variance', 'stdDeviation']
const usualClasses = 6

/** What the application's forms say, which anybody could have written. */
export function readOrder(said: Record<string, unknown>, fields: readonly string[]): AnalysisOrder {
  const number = (name: string, usual: number, least = 0) => {
    const value = Number(said[name] ?? usual)
    if (!Number.isFinite(value) || value < least) throw new DataError('BadValue', `${name} can't be ${value}`)
    return value
  }
  const oneOf = <Value>(name: string, usual: string, values: Readonly<Record<string, Value>>): Value => {
    const code = String(said[name] ?? usual)
    if (!Object.hasOwn(values, code)) throw new DataError('BadValue', `There is no ${name} ${code}`)
    return values[code]!
  }
  const listed = (name: string) => (said[name] ? String(said[name]).split(',') : [])
  const modes = listed('statisticModes')
  const columns = listed('weight').map((field, place) => {
    const statistic = modes[place] ?? 'sum'
    if (!fields.includes(field) || !statistics.includes(statistic))
      throw new DataError('NoSuchField', `There is no ${statistic} of ${field}`)
    return { field, statistic: statistic as Statistic }
  })
  const bounds = Array.isArray(said.bounds) && said.bounds.length === 4 ? said.bounds.map(Number) : undefined
  const gradient = said.colorGradientType ?? 'GREENORANGEVIOLET'
  return {
    columns: columns.length ? columns : [{ statistic: 'count' }],
    bounds: bounds as AnalysisOrder['bounds'],
    isHexagonal: Number(said.meshType) === 1,
    meshSize: number('meshSize', 30, 0.01),
    isInRegions: said.aggregateType === 'SUMMARYREGION',
    radius: number('radius', 300, 0.01),
    isBell: Number(said.analystMethod) === 1,
    area: oneOf('areaUnit', 'SquareMile', areas),
    precision: Math.min(20, Math.round(number('numericPrecision', 1))),
    mode: oneOf<ClassMethod>('rangeMode', 'EQUALINTERVAL', RangeMode),
    classes: Math.round(number('rangeCount', 0)) || usualClasses,
    scheme:
      gradient === 'GREENORANGERED'
        ? { kind: 'ordered', colors: ['#1E9E3A', '#F09020', '#E02020'] }
        : rampOf(oneOf<number>('colorGradientType', 'GREENORANGEVIOLET', ColorGradientType)),
  }
}
