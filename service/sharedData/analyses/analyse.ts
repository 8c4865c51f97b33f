import { writeFile } from 'node:fs/promises'
import { DataError } from '@/engine/data/DataError'
import { DataFile } from '@/engine/data/DataFile'
import { diskStore } from '../diskStore'
import { aggregateInMesh, aggregateInRegions } from './aggregate'
import { asMap } from './asMap'
import { density } from './density'
import { readOrder } from './readOrder'
import { readPoints, readRegions } from './readPoints'
import type { PointSet } from './types'

export type AnalysisKind = 'density' | 'aggregatepoints'

/** How the files of its results begin, and how many bytes they may take. */
export interface ResultPlace {
  path: string
  room: number
}

/** Characters of a map. The service holds several of them at once, and draws each picture out of the whole. */
const mostContent = 50_000_000

/** As everybody reads them, whatever they speak. */
const signs: Record<string, string> = { average: '⌀', sum: 'Σ', variance: 'σ²', stdDeviation: 'σ' }

/** Makes a map for each field, or one of the points themselves, and answers the files that they lie in. */
export async function analyse(
  kind: AnalysisKind,
  { path, dataset, fields }: PointSet,
  said: Record<string, unknown>,
  { path: start, room }: ResultPlace,
  tell: (progress: number) => void,
): Promise<string[]> {
  const order = readOrder(said, fields)
  const { columns, bounds, precision, isInRegions } = order
  const file = await DataFile.open(diskStore, path, true)
  try {
    const results: string[] = []
    let left = room
    for (const [place, { field, statistic }] of columns.entries()) {
      const points = readPoints(file, file.table(dataset), bounds, field)
      const tellPart = (progress: number) => tell((place + progress) / columns.length)
      const aggregate = () => {
        const areas = isInRegions
          ? aggregateInRegions(points, readRegions(file), statistic)
          : aggregateInMesh(points, order, statistic)
        return { ...areas, values: areas.values.map((value) => Number(value.toFixed(precision))) }
      }
      const areas = kind === 'density' ? density(points, order, tellPart) : aggregate()
      const about = kind === 'density' ? [field] : field ? [signs[statistic] ?? statistic, field] : []
      const map = asMap([dataset, ...about].filter(Boolean).join(' '), areas, order)
      const content = JSON.stringify(map)
      if (content.length > mostContent)
        throw Object.assign(new Error('The regions are too detailed'), { name: 'TooDetailed' })
      left -= Buffer.byteLength(content)
      if (left < 0) throw new DataError('NoRoom', 'These results are too large')
      const result = `${start}_${place}.json`
      await writeFile(result, content, { mode: 0o600 })
      results.push(result)
    }
    return results
  } finally {
    await file.close()
  }
}
