/*
 * Sets a list of forwarded calls beside one written out here, which asks one native module for the
 * last item and has another store its new name and remark.
 */
import { forward, guard } from './operations'
import { native } from './registry'

interface ClassifiedItem {
  datasourceAlias: string
  datasetName: string
  mediaName: string
  remarks: string
}

/** What a photo shows. */
export const OAIClassifyView = {
  ...forward('OAIClassifyView', {
    initAIClassify: [],
    startPreview: [],
    stopPreview: [],
    captureImage: [],
    loadImageUri: [],
    getImagePath: [],
    clearBitmap: [],
    setInputSize: [],
    setQuant: [],
    setModel: [],
    getCurrentModel: [],
    dispose: [],
  }),
  ...guard('OAIClassifyView', {
    /** Gives the object that the last photo was stored with another name and a remark. */
    async modifyLastItem({ mediaName, remarks, ...dataset }: ClassifiedItem): Promise<boolean> {
      const id = await native('OAIClassifyView').lastItem(dataset)
      // Compared with undefined because 0 would be a valid id here; without an item nothing is
      // written.
      if (id === undefined) return false
      // Dataset "Photos" in the datasource "Work" gives "Photos@Work".
      const layer = `${dataset.datasetName}@${dataset.datasourceAlias}`
      return native('OMediaCollector').saveMediaByDataset(layer, id, '', [
        { name: 'MediaName', value: mediaName },
        { name: 'Description', value: remarks },
      ])
    },
  }),
}
