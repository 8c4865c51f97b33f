import { fileOperations, type ListFilter } from '@/platform/files/fileOperations'
import { LegacyPoint } from './classes'

interface Place {
  x: number
  y: number
}

/** Kilometres through the earth as a sphere. */
const diameter = 12742
const radians = (degrees: number): number => (degrees * Math.PI) / 180

/** Files and positions for callers of the older interface. What fails reaches them. */
export const Utility = {
  ...fileOperations,
  doZipFiles: fileOperations.zipFiles,
  /** Folders alone, unless the filter says otherwise. */
  getPathListByFilter: (folder: string, { name = '', extension = '', type = 'Directory' }: ListFilter) =>
    fileOperations.getPathListByFilter(folder, { name, extension, type }),

  /** Where on the map a place of the screen lies. */
  async Point2Map(
    map: { pixelToMap(point: InstanceType<typeof LegacyPoint> | undefined): Promise<Place | undefined> },
    x: number,
    y: number,
  ): Promise<Place | undefined> {
    return map.pixelToMap(await new LegacyPoint().createObj(x, y))
  },
  ConvertDegreesToRadians: radians,
  /** Between two longitudes (x) and latitudes (y). */
  async convertDistanceByPoints(one: Place, other: Place): Promise<number> {
    const [across, up] = [radians(other.x - one.x), radians(other.y - one.y)]
    const half =
      Math.sin(up / 2) ** 2 +
      Math.cos(radians(one.y)) * Math.cos(radians(other.y)) * Math.sin(across / 2) ** 2
    return diameter * Math.asin(Math.sqrt(half))
  },
}
