import { allFeatures } from '../data/allFeatures'
import { transformer, wgs84 } from '../geometry/crs'
import { isOnEarth } from '../geometry/localPlane'
import type { Session } from '../session'
import { fileNames } from './mediaFields'
import type { PictureTags } from './pictureTags'

/**
 * Where and when photos and films were taken, by the name of their file, as the objects of a datasource that show them say
 * it: films and the photos of our own camera don't say it themselves.
 */
export async function knownPictures(
  { data }: Pick<Session, 'data'>,
  path: string,
): Promise<ReadonlyMap<string, PictureTags>> {
  const known = new Map<string, PictureTags>()
  const { datasets } = await data.datasource(path)
  for (const { name: dataset, crs, raster } of datasets) {
    const ref = { path, dataset }
    const way = transformer(crs, wgs84)
    if (raster || !isOnEarth(crs) || !(await data.fields(ref)).some(({ name }) => name === 'MediaFilePaths'))
      continue
    for (const { geometry, values } of await allFeatures(data, ref, "MediaFilePaths <> ''")) {
      if (geometry?.type !== 'Point') continue
      const [longitude, latitude] = way?.(geometry.coordinates) ?? geometry.coordinates
      const tags: PictureTags = { place: [longitude!, latitude!], time: String(values.ModifiedDate ?? '') }
      for (const name of fileNames(values.MediaFilePaths)) known.set(name, tags)
    }
  }
  return known
}
