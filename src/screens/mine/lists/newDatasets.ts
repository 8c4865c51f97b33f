import { DatasetType } from '@/bridge/EngineBridge'

export interface NewDatasetRow {
  /** Tells the rows apart. */
  key: number
  datasetName: string
  datasetType: NewDatasetType
  /** The user has typed the name, so a change of the type keeps it. */
  nameChanged: boolean
}

export const defaultNames = {
  [DatasetType.POINT]: 'New_Point',
  [DatasetType.LINE]: 'New_Line',
  [DatasetType.REGION]: 'New_Region',
  [DatasetType.TEXT]: 'New_Text',
  [DatasetType.CAD]: 'New_CAD',
} as const

export type NewDatasetType = keyof typeof defaultNames

/** The name itself, or the first of "name_1", "name_2", … that nothing is called. */
export function freeDatasetName(name: string, taken: readonly string[]): string {
  let free = name
  for (let number = 1; taken.includes(free); number++) free = `${name}_${number}`
  return free
}

export function newRow(
  datasetType: NewDatasetType,
  taken: readonly string[],
  rows: readonly NewDatasetRow[] = [],
): NewDatasetRow {
  const names = [...taken, ...rows.map(({ datasetName }) => datasetName)]
  const key = Math.max(0, ...rows.map((row) => row.key)) + 1
  return {
    key,
    datasetType,
    datasetName: freeDatasetName(defaultNames[datasetType], names),
    nameChanged: false,
  }
}

export function withType(
  rows: readonly NewDatasetRow[],
  row: NewDatasetRow,
  datasetType: NewDatasetType,
  taken: readonly string[],
): NewDatasetRow[] {
  const others = rows.filter((each) => each !== row)
  const { datasetName } = row.nameChanged ? row : newRow(datasetType, taken, others)
  return rows.map((each) => (each === row ? { ...row, datasetType, datasetName } : each))
}
