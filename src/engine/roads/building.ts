import type { Remote } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import type { DataService, DatasourceInfo } from '../data/types'
import { wgs84 } from '../geometry/crs'
import type { Position } from '../geometry/types'

/**
 * A building with ways inside is a datasource of its own with these datasets. Each, and whatever else is called
 * "Indoor …", has a field `floor`, such as "F1" or "B2", which both names the floor and shows its place among the others.
 * Points have a `kind`: a "street door" leads outside; "lift", "escalator" and "stairs" join the floors on which they have
 * the same `shaft`. Only floors and ways have to be there.
 */
export const indoor = {
  /** What each floor covers. */
  floors: 'Indoor floors',
  ways: 'Indoor ways',
  points: 'Indoor points',
  rooms: 'Indoor rooms',
} as const

export const isBuilding = ({ datasets }: Pick<DatasourceInfo, 'datasets'>): boolean =>
  datasets.some(({ name, type }) => name === indoor.floors && type === DatasetType.REGION) &&
  datasets.some(({ name, type }) => name === indoor.ways && type === DatasetType.LINE)

/** Whether a longitude and latitude lies inside an open building. */
export async function isInside(
  data: Pick<Remote<DataService>, 'featuresIn'>,
  path: string,
  [x, y]: Position,
): Promise<boolean> {
  const place = { left: x, right: x, bottom: y, top: y }
  return (await data.featuresIn({ path, dataset: indoor.floors }, place, wgs84, 1)).length > 0
}
