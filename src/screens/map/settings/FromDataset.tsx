import { OMap } from '@/bridge/EngineBridge'
import { LinkageList } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { copySystem } from './copySystem'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'

export function FromDataset({ title, cb }: SettingsParams) {
  const { DATASOURCES, DATASETS } = words().Map_Settings
  const [datasets = []] = useRead(readDatasets, [])
  return (
    <SettingsFrame title={title}>
      <LinkageList
        data={datasets}
        titles={[DATASOURCES, DATASETS]}
        onRightPress={({ item }) =>
          void copySystem(async () => OMap.copyPrjCoordSysFromDataset(item.parentTitle ?? '', item.title), cb)
        }
      />
    </SettingsFrame>
  )
}

/** A datasource that can't be read is listed without datasets. */
async function readDatasets() {
  const datasources = await OMap.getDatasources()
  return Promise.all(
    datasources.map(async ({ alias, server, engineType }) => {
      const { list } = await OMap.getDatasetsByDatasource({ alias, server, engineType }).catch(() => ({
        list: [],
      }))
      return {
        title: alias,
        data: list.map(({ datasetName, datasourceName }) => ({
          title: datasetName,
          parentTitle: datasourceName,
        })),
      }
    }),
  )
}
