import { DataError } from '../../data/DataError'
import type { SymbolPath } from '../../symbols/types'
import { isShapeName, type ShapeName } from '../shapes'

/** What something is called, by code of the language. */
export type NamesByLanguage = Readonly<Record<string, string>>

interface Common {
  /** Its number within the library. */
  code: number
  names?: NamesByLanguage
  /** "#RRGGBB" */
  color: string
  points: [least: number, most: number]
}
/** On one point, or formed by several. */
export type PlotSymbol = Common &
  ({ kind: 1; box: number; paths: SymbolPath[] } | { kind: 2; shape: ShapeName })

/** The whole of a ".plot" file. */
export interface PlotLibrary {
  format: 'quorvi-plots'
  version: 1
  name: string
  names?: NamesByLanguage
  /** Of the folders in which its symbols are shown. */
  groups?: Readonly<Record<string, NamesByLanguage>>
  symbols: PlotSymbol[]
}

/** Takes a library only as a whole: one symbol that can't be drawn would be missed in the field. */
export function readPlotLibrary(text: string): PlotLibrary {
  const library = parsed(text) as PlotLibrary | null
  const isWhole =
    library?.format === 'quorvi-plots' &&
    library.version === 1 &&
    typeof library.name === 'string' &&
    Array.isArray(library.symbols) &&
    library.symbols.length > 0 &&
    library.symbols.every(isSymbol)
  if (!isWhole) throw new DataError('Damaged', 'This is no plot library, or a damaged one')
  return library
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

function isSymbol(symbol: PlotSymbol | null): boolean {
  if (!Number.isInteger(symbol?.code) || !/^#[\da-f]{6}$/i.test(symbol!.color)) return false
  const [least, most] = Array.isArray(symbol!.points) ? symbol!.points : []
  if (!(least! >= 1 && most! >= least!)) return false
  if (symbol!.kind === 2) return isShapeName(symbol!.shape)
  return (
    symbol!.box > 0 &&
    Array.isArray(symbol!.paths) &&
    symbol!.paths.every((path) => typeof path?.d === 'string')
  )
}
