import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { unknownSystem, wgs84 } from '../geometry/crs'
import type { DeviceSession } from '../session'
import type { JournalHead } from './Journal'
import { modes } from './modes'

const types = { point: DatasetType.POINT, line: DatasetType.LINE, region: DatasetType.REGION } as const

/**
 * Makes the dataset that a track is for once more where somebody has deleted it: it may have looked empty because the track
 * was never stored, and nobody walks a day's way twice.
 */
export async function datasetAgain(
  { data }: Pick<DeviceSession, 'data'>,
  { path, dataset, mode, isUnplaced, values = {} }: JournalHead,
): Promise<void> {
  const { datasets } = await data.openDatasource(path).catch(async (error: Error) => {
    if (error.name !== 'NotFound') throw error
    await data.createDatasource(path)
    return data.openDatasource(path)
  })
  try {
    if (datasets.some(({ name }) => name === dataset)) return
    const crs = isUnplaced ? unknownSystem : wgs84
    const fields = Object.keys(values).map((name) => plainField(name, FieldType.WTEXT))
    await data.createDataset(path, { name: dataset, type: types[modes[mode].kind], crs, fields })
  } finally {
    await data.closeDatasource(path)
  }
}
