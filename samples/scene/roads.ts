import { DatasetType } from '@/engine/codes/DatasetType'
import { FieldType } from '@/engine/codes/FieldType'
import type { DataFiles } from '@/engine/data/DataFiles'
import { plainField } from '@/engine/data/plainField'
import { wgs84 } from '@/engine/geometry/crs'
import { roadName } from '@/engine/roads/roadName'
import type { Plan } from './plan'

const fields = [plainField(roadName, FieldType.TEXT), plainField('oneway', FieldType.INT16)]

/** Puts the streets and paths into a datasource. No layer shows them: ways are found over them. */
export async function addRoads(data: DataFiles, path: string, { read }: Plan): Promise<void> {
  const roads = ['roads', 'paths'].flatMap(read).map(({ geometry, values }) => ({
    geometry,
    values: { [roadName]: values[roadName] ?? values.name, oneway: values.oneway ?? 0 },
  }))
  await data.createDataset(path, { name: 'Roads', type: DatasetType.LINE, crs: wgs84, fields }, roads)
}
