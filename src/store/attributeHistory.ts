/**
 * The edits of an attribute table, per layer. The history lists values, the newest first. Successive values of one
 * cell form a run that ends with the value from before the run's first edit. A revert stands as two lists: what it
 * wrote, then what was there.
 */

export interface CellValue {
  name: string
  value: string | number | boolean | null
  /** The row in the table, or the cell in a form that shows one record. */
  index?: number
  columnIndex?: number
  ovID?: number | string
}

/** Says which record is meant, such as "OvID=5". */
export interface RecordFilter {
  filter?: string
  cursorType?: number
}

export interface AttributeChange {
  mapName: string
  layerPath: string
  fieldInfo: CellValue[]
  /** The same cells as they were. */
  prevData: CellValue[]
  params?: RecordFilter
}

export interface Snapshot {
  fieldInfo: CellValue[]
  params: RecordFilter
}

export interface LayerHistory {
  layerPath: string
  /** The place in `history` of the values that the table has now. What comes before it was undone. */
  currentIndex: number
  history: (Snapshot | Snapshot[])[]
}

export interface MapHistory {
  mapName: string
  layers: LayerHistory[]
}

export interface HistoryStep {
  write: Snapshot[]
  /** What was there, for when only a part of it can be written. */
  before: Snapshot[]
  /** The history once it is written. */
  after: LayerHistory
}

type Entry = LayerHistory['history'][number] | undefined

export function withEdit(
  layer: LayerHistory,
  { fieldInfo, prevData, params = {} }: AttributeChange,
): LayerHistory {
  const history = withoutUndone(layer)
  const edit = { fieldInfo, params }
  const former = isSameCell(history[0], edit) ? [] : [{ fieldInfo: prevData, params }]
  return { ...layer, currentIndex: 0, history: [edit, ...former, ...history] }
}

/** Each answers nothing when there is no such step. */
export const historySteps = {
  undo(layer: LayerHistory): HistoryStep | undefined {
    const { history, currentIndex } = layer
    const here = history[currentIndex]
    const next = history[currentIndex + 1]
    if (!here || !next) return undefined
    const reverted = [currentIndex, currentIndex + 1].find((place) => Array.isArray(history[place]))
    if (reverted !== undefined) {
      const [before, write] = history.slice(reverted, reverted + 2) as Snapshot[][]
      const after = { ...layer, currentIndex: reverted, history: history.toSpliced(reverted, 2) }
      return { write: write!, before: before!, after }
    }
    return stepTo(layer, currentIndex + (isSameCell(here, next) ? 1 : 2))
  },

  redo(layer: LayerHistory): HistoryStep | undefined {
    const { history, currentIndex } = layer
    if (currentIndex === 0) return undefined
    return stepTo(
      layer,
      currentIndex - (isSameCell(history[currentIndex], history[currentIndex - 1]) ? 1 : 2),
    )
  },

  /** Every cell gets back what it held before its first edit. */
  revert(layer: LayerHistory): HistoryStep | undefined {
    const history = withoutUndone(layer)
    const now = new Map<string, Snapshot>()
    const first = new Map<string, Snapshot>()
    for (const { fieldInfo, params } of history.flat())
      for (const cell of fieldInfo) {
        const value = { fieldInfo: [cell], params }
        const key = cellOf(value)
        if (!now.has(key)) now.set(key, value)
        first.set(key, value)
      }
    const [write, before] = [[...first.values()], [...now.values()]]
    if (write.every(({ fieldInfo }, place) => fieldInfo[0]!.value === before[place]!.fieldInfo[0]!.value))
      return undefined
    return { write, before, after: { ...layer, currentIndex: 0, history: [write, before, ...history] } }
  },
}

function stepTo(layer: LayerHistory, place: number): HistoryStep | undefined {
  const value = layer.history[place]
  if (!value || Array.isArray(value)) return undefined
  return { write: [value], before: [], after: { ...layer, currentIndex: place } }
}

/** A new edit ends what could be redone. A value that then stands alone leads nowhere, so it goes as well. */
function withoutUndone({ history, currentIndex }: LayerHistory): LayerHistory['history'] {
  const [here, next] = history.slice(currentIndex)
  const leadsOn = Array.isArray(here) || isSameCell(here, next)
  return history.slice(leadsOn ? currentIndex : currentIndex + 1)
}

function isSameCell(one: Entry, other: Entry): boolean {
  if (!one || !other || Array.isArray(one) || Array.isArray(other)) return false
  return cellOf(one) === cellOf(other)
}

function cellOf({ fieldInfo, params }: Snapshot): string {
  return JSON.stringify([params.filter ?? fieldInfo[0]?.ovID, ...fieldInfo.map(({ name }) => name)])
}
