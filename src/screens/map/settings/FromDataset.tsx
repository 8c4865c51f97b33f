/*
 * Lists the datasources of the map with their datasets, and copies the coordinate system of the
 * dataset tapped. readDatasets asks for the datasources first and then for the datasets of all of
 * them at once. Its result feeds LinkageList, and a tap hands the copying call and `cb` to
 * copySystem.
 */
import { OMap } from '@/bridge/EngineBridge'
import { LinkageList } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { datasetTitle } from '../datasetTitle'
import { copySystem } from './copySystem'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'

export function FromDataset({ title, cb }: SettingsParams) {
  const { DATASOURCES, DATASETS } = words().Map_Settings
  // Until the reading is done the list is shown empty.
  const [datasets = []] = useRead(readDatasets, [])
  return (
    <SettingsFrame title={title}>
      <LinkageList<Source['data'][number], Source>
        data={datasets}
        titles={[DATASOURCES, DATASETS]}
        onRightPress={({ item }) =>
          void copySystem(
            async () => OMap.copyPrjCoordSysFromDataset(item.datasourceName, item.datasetName),
            cb,
          )
        }
      />
    </SettingsFrame>
  )
}

/**
 * Taken from what readDatasets returns, so the type follows when a field is added there.
 */
type Source = Awaited<ReturnType<typeof readDatasets>>[number]

/** A datasource that can't be read is listed without datasets. */
async function readDatasets() {
  const datasources = await OMap.getDatasources()
  return Promise.all(
    datasources.map(async ({ alias, server, engineType }) => {
      // Caught for each datasource separately, because a single rejection would make Promise.all
      // fail and leave the page without any of them.
      const { list } = await OMap.getDatasetsByDatasource({ alias, server, engineType }).catch(() => ({
        list: [],
      }))
      // The titles are for reading; the plain names go along because the copying call needs them.
      return {
        title: datasourceTitle(alias),
        data: list.map(({ datasetName, datasourceName }) => ({
          ...{ datasetName, datasourceName },
          title: datasetTitle(datasetName, alias),
          parentTitle: datasourceTitle(alias),
        })),
      }
    }),
  )
}
