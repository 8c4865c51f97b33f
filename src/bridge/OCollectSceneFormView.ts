import { ArEvent } from '@/engine/codes/ArEvent'
import { forward } from './operations'
import { subscribe } from './subscribe'

/** Records walks with the camera's picture, and keeps their history. */
export const OCollectSceneFormView = {
  ...forward('OCollectSceneFormView', {
    initSceneFormView: [],
    startRecording: [],
    stopRecording: [],
    saveData: [],
    saveRegionData: [],
    routeAdd: [],
    saveGPSData: [],
    clearData: [],
    clearAllData: [],
    fixedPosition: [],
    getFixedPosition: [],
    setArSceneViewVisible: [],
    setViewMode: [],
    switchViewMode: [],
    setDataSource: [],
    getHistoryData: [],
    isShowTrace: [],
    isLineDataset: [],
    loadData: [],
    deleteData: [],
    reNameDataSource: [],
    dataSourceReName: [],
    addDescription: [],
    getDescription: [],
    getSystemTime: [],
    closeCurrentDatasource: [],
    onDestroy: [],
  }),
  /** The listener gets metres. Whoever measures tells its own lengths under the same event. */
  onTotalLength: (listener: (metres: number) => void) =>
    subscribe(ArEvent.TOTAL_LENGTH, ({ totalLength }) => {
      if (totalLength !== undefined) listener(totalLength)
    }),
}
