import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Coordinate } from '../navigation/CoordinateInputView'
import { showRoute } from '../navigation/guidance'
import { walkDatasource } from './walkDatasource'

/** What is measured in the camera's picture goes into this dataset. */
export interface MeasureCollectData {
  datasourceAlias: string
  datasetName: string
  /** Longitude and latitude of where the device stands. */
  point?: Coordinate
  measureType?: string
}

export type DatumPurpose =
  'arMeasureCollect' | 'arCollectSceneForm' | 'arNavigation' | 'arVideo' | 'arImage' | 'arWebView' | 'arText'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Which page follows once the user has said where the device stands. */
    EnterDatumPointType?: DatumPurpose
    MeasureCollectData?: MeasureCollectData
    /** Alias of the datasource that takes recorded walks. */
    newcollectData?: string
  }
}

const { replace } = NavigationService

/** Each puts the page that the user is on the way to in the place of the present one. */
const openings: Record<DatumPurpose, (point: Coordinate, floorID?: string) => void | Promise<void>> = {
  arMeasureCollect(point) {
    const target = { datasourceAlias: '', datasetName: '', ...GLOBAL.MeasureCollectData, point }
    GLOBAL.MeasureCollectData = target
    replace('MeasureView', target)
  },
  async arCollectSceneForm(point) {
    const datasourceAlias = await walkDatasource()
    GLOBAL.newcollectData = datasourceAlias
    const datasets = { datasetName: 'CollectSceneForm', datasetPointName: 'CollectPointSceneForm' }
    replace('CollectSceneFormView', { datasourceAlias, ...datasets, point })
  },
  arNavigation(point, floorID) {
    showRoute(true)
    replace('ARNavigationView', { point, floorID })
  },
  arVideo: (point) => replace('ARVideoView', { point }),
  arImage: (point) => replace('ARImageView', { point }),
  arWebView: (point) => replace('ARWebView', { point }),
  arText: (point) => replace('ARTextView', { point }),
}

/** Goes on to the page that the user is on the way to. It can be tried again after a failure. */
export async function goOnFromDatum(point: Coordinate, floorID?: string): Promise<void> {
  const purpose = GLOBAL.EnterDatumPointType
  if (!purpose) return
  GLOBAL.EnterDatumPointType = undefined
  try {
    await openings[purpose](point, floorID)
  } catch (error) {
    GLOBAL.EnterDatumPointType = purpose
    throw error
  }
}
