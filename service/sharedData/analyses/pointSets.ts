/*
 * Unpacks an archive, opens each datasource in it and collects the point datasets that hold
 * something, with the names of their countable fields.
 */
import { DatasetType } from '@/engine/codes/DatasetType'
import { DataFiles } from '@/engine/data/DataFiles'
import { isCounted } from '@/engine/data/fieldStatistic'
import { diskStore } from '../diskStore'
import { type SharedArchive, unpackData } from '../unpackData'
import type { PointSet } from './types'

/** What there is to analyse in an archive. */
export async function pointSets(archive: SharedArchive): Promise<PointSet[]> {
  const data = new DataFiles(diskStore)
  const sets: PointSet[] = []
  for (const path of (await unpackData(data, archive)).filter((name) => name.endsWith('.pqb')))
    try {
      // Caught per file, so one that breaks off costs only its own remaining datasets; sets
      // already pushed stay.
      const { datasets } = await data.openDatasource(path, true)
      for (const { name: dataset, type, count } of datasets) {
        if (type !== DatasetType.POINT || !count) continue
        const fields = (await data.fields({ path, dataset })).filter(
          ({ system, type }) => !system && isCounted(type),
        )
        // The list of fields may be empty; such points can still be counted.
        sets.push({ path, dataset, fields: fields.map(({ name }) => name) })
      }
    } catch (error) {
      console.warn(`A shared datasource can't be read: ${(error as Error).message}`)
    }
  return sets
}
