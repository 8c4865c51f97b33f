import { getLayerWhiteIconByType } from '@/assets'
import { layerIcon } from '@/components/layerIcon'

/** A dataset with what a wheel needs. */
export const asChoice = <Entry extends { datasetName: string; datasetType: number }>(dataset: Entry) => ({
  ...dataset,
  ...{ key: dataset.datasetName, value: dataset.datasetName },
  icon: layerIcon(dataset.datasetType),
  highLightIcon: getLayerWhiteIconByType(dataset.datasetType),
})
