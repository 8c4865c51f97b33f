import {
  type DatasetEntry,
  DatasetType,
  EngineType,
  OMap,
  type RectifyDatasetParams,
} from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'
import { isGrid } from '@/utils/isGrid'
import type { SampleModeData } from './SampleModeView'
import { whyNotRegistered } from './whyNotRegistered'

/** A dataset to register, and what becomes of it. */
export interface RectifyRow extends DatasetEntry {
  title: string
  parentTitle: string
  cellSize?: number | string
  /** The result becomes a dataset of its own. */
  isSelect: boolean
  outputDatasetName: string
  outputDatasourceName: string
  sampleModeData?: SampleModeData
  /** Empty after a success, else why it failed. Absent before the first run. */
  fault?: string
}

interface RectifyTable {
  rows: RectifyRow[]
  datasources: { title: string }[]
}

export async function rectifyTable(): Promise<RectifyTable> {
  const listed = await OMap.getDatasetsByWorkspaceDatasource()
  const rows = (GLOBAL.RectifyDatasetInfo ?? []).flatMap(({ datasourceName, data }) => {
    const datasets = listed.find(({ alias }) => alias === datasourceName)?.data ?? []
    return data.flatMap((place) => (datasets[place] ? [rowOf(datasets[place])] : []))
  })
  // Nothing can be stored in an online map.
  const files = listed.filter(({ engineType }) => engineType === EngineType.PQB)
  return { rows, datasources: files.map(({ alias }) => ({ title: alias })) }
}

const rowOf = (dataset: DatasetEntry): RectifyRow => ({
  ...dataset,
  ...{ title: dataset.datasetName, parentTitle: dataset.datasourceName, isSelect: false },
  ...own(dataset),
})

const own = ({ datasetName, datasourceName }: DatasetEntry) => ({
  outputDatasetName: datasetName,
  outputDatasourceName: datasourceName,
})

/** Without a result of its own, the names are those of the dataset. */
export const withSaveAs = (row: RectifyRow, isSelect: boolean): RectifyRow => ({
  ...row,
  isSelect,
  ...(!isSelect && own(row)),
})

export const isDone = ({ fault }: RectifyRow): boolean => fault === ''

export const isGridOrImageDatasetType = (type: number): boolean =>
  isGrid(type) || type === DatasetType.IMAGE || type === DatasetType.MBImage

/** What the engine is told of a row. */
export function orderOf(row: RectifyRow): RectifyRow & RectifyDatasetParams & ResampleOrder {
  const { checked, sampleMode, cellSize } = row.sampleModeData ?? { checked: false, cellSize: 0 }
  return {
    ...row,
    isResmaple: checked,
    ...(checked && sampleMode !== undefined && { resmapleMode: sampleMode }),
    ...(checked && cellSize !== 0 && cellSize !== '' && { cellSize }),
    saveAs: row.isSelect ? 1 : 0,
  }
}
interface ResampleOrder {
  isResmaple: boolean
  resmapleMode?: number
}

export type Register = (
  order: ReturnType<typeof orderOf>,
  options: { onProgress(share: number): void; signal: AbortSignal },
) => Promise<unknown>

/**
 * Registers what isn't done yet, one dataset after another. A failure keeps none of the others back; what the user stops
 * stays as it was.
 */
export async function registerRows(
  rows: readonly RectifyRow[],
  register: Register,
  onProgress: (share: number) => void,
  signal: AbortSignal,
): Promise<RectifyRow[]> {
  const done: RectifyRow[] = []
  for (const row of rows) {
    const tell = (share: number) => onProgress((done.length + share) / rows.length)
    const isLeft = isDone(row) || signal.aborted
    if (!isLeft) tell(0)
    const outcome = isLeft ? {} : await outcomeOf(register(orderOf(row), { onProgress: tell, signal }))
    done.push(signal.aborted && outcome.fault ? row : { ...row, ...outcome })
  }
  return done
}

/** The engine answers the name that the result has got. */
async function outcomeOf(work: Promise<unknown>): Promise<Partial<RectifyRow>> {
  try {
    const answer = await work
    if (!answer) return { fault: whyNotRegistered({}) }
    return { fault: '', ...(typeof answer === 'string' && { outputDatasetName: answer }) }
  } catch (error) {
    console.warn(`A dataset can't be registered: ${error}`)
    return { fault: whyNotRegistered(error) }
  }
}
