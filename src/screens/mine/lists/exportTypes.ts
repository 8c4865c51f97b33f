import { DatasetType } from '@/bridge/EngineBridge'
import { platform } from '@/platform/platform'

const everyShape = ['shp', 'mif', 'kml', 'kmz']
const onApple = ['shp', 'kml', 'kmz']
/** Offices work with these whatever the device. */
const everywhere = ['geojson', 'dxf']
const pictures = ['tif', 'img']

const formats: Partial<Record<number, { android: string[]; ios: string[] }>> = {
  [DatasetType.IMAGE]: { android: pictures, ios: pictures },
  [DatasetType.MBImage]: { android: pictures, ios: pictures },
  [DatasetType.GRID]: { android: pictures, ios: pictures },
  [DatasetType.DEM]: { android: pictures, ios: pictures },
  [DatasetType.CAD]: { android: ['mif', ...everywhere], ios: everywhere.toReversed() },
  [DatasetType.POINT]: { android: [...everyShape, 'gpx', ...everywhere], ios: [...onApple, ...everywhere] },
  [DatasetType.LINE]: { android: [...everyShape, 'gpx', ...everywhere], ios: [...onApple, ...everywhere] },
  [DatasetType.REGION]: { android: [...everyShape, ...everywhere], ios: [...onApple, ...everywhere] },
  [DatasetType.TEXT]: { android: [...everyShape, ...everywhere], ios: [...onApple, ...everywhere] },
}

/** The formats that a kind of dataset can be exported to, the usual one first; none for what no format can hold. */
export const exportTypes = (datasetType = 0): readonly string[] =>
  formats[datasetType]?.[platform.os === 'ios' ? 'ios' : 'android'] ?? []

/** Formats that other programs expect in longitude and latitude of this one system. */
export const wantsWGS1984 = (format: string) => ['kml', 'kmz', 'gpx'].includes(format)
