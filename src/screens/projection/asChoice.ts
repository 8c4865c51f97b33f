/*
 * Makes a list entry of a dataset: its own fields stay, and the bare dataset name becomes both key
 * and value, while the title is built from the dataset and datasource names together.
 */
import { getLayerWhiteIconByType } from '@/assets'
import { layerIcon } from '@/components/layerIcon'
import { datasetTitle } from '../map/datasetTitle'

interface Dataset {
  datasetName: string
  datasetType: number
  datasourceName: string
}

/** A dataset with what a wheel needs. */
export const asChoice = <Entry extends Dataset>(dataset: Entry) => ({
  ...dataset,
  title: datasetTitle(dataset.datasetName, dataset.datasourceName),
  ...{ key: dataset.datasetName, value: dataset.datasetName },
  icon: layerIcon(dataset.datasetType),
  highLightIcon: getLayerWhiteIconByType(dataset.datasetType),
})
