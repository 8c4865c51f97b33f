/*
 * Lets the user pick a datasource, or a dataset within a given one, and reports the choice to the
 * screen that opened it. `sourcesIn` reads and filters the list according to whether a datasource
 * was passed, and the rows take their icon and title from the fields each entry has. `type` only
 * sets the heading and is passed back with the choice, so it has to agree with `datasource`.
 */
import { StyleSheet } from 'react-native'
import { getToolAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { Container, EmptyView, RowList } from '@/components'
import { layerIcon } from '@/components/layerIcon'
import { SettingRow } from '@/components/Row/SettingRow'
import { useReadList } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { datasetTitle } from '@/screens/map/datasetTitle'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { collectable } from './collectable'

/**
 * A datasource is known by its alias, a dataset by its name and type; the row tells them apart by
 * which of these is there.
 */
interface Source {
  alias?: string
  datasetName?: string
  datasetType?: number
}

interface PickedSource {
  data: Source
  /**
   * The position in the filtered list, not in the engine's.
   */
  index: number
  type: 'datasource' | 'dataset'
}

interface TemplateSourceProps {
  type?: PickedSource['type']
  /** Lists its datasets; without one, the open datasources are listed. */
  datasource?: { alias: string }
  cb?(picked: PickedSource): void
}

/** The users' marks are no place for what is collected. */
const marks = /^Label_.*#$/

async function sourcesIn(datasource?: { alias: string }): Promise<Source[]> {
  // "Label_ann#" is left out, while "Label_ann" stays, as the pattern needs the closing sign.
  if (!datasource) return (await OMap.getDatasources()).filter(({ alias }) => !marks.test(alias))
  const { list } = await OMap.getDatasetsByDatasource(datasource)
  // Their own `alias` is that of the datasource.
  return list
    .filter(({ datasetType }) => collectable.includes(datasetType))
    .map(({ datasetName, datasetType }) => ({ datasetName, datasetType }))
}

/** Asks for a datasource, or for one of its datasets that takes what is collected. */
export function TemplateSource({ type = 'datasource', datasource, cb }: TemplateSourceProps) {
  // Undefined until the first read is done, so the empty view appears only for a list that really
  // came back empty.
  const [sources] = useReadList(() => sourcesIn(datasource), [datasource])
  const { DATASOURCES, DATASETS } = words().Map_Settings

  // Reports first and then goes back, without waiting for what the callback may still be loading.
  function choose(data: Source, index: number) {
    cb?.({ data, index, type })
    NavigationService.goBack('TemplateSource')
  }
  return (
    <Container headerProps={{ title: type === 'datasource' ? DATASOURCES : DATASETS }}>
      {sources?.length === 0 && <EmptyView />}
      <RowList
        data={sources ?? []}
        rowHeight={letters(64)}
        renderRow={(source, index) => (
          <SettingRow
            icon={source.datasetType ? layerIcon(source.datasetType) : getToolAssets().list.datasource}
            title={
              source.alias
                ? datasourceTitle(source.alias)
                : datasetTitle(source.datasetName ?? '', datasource?.alias)
            }
            onPress={() => choose(source, index)}
          />
        )}
        style={styles.list}
      />
    </Container>
  )
}

const styles = StyleSheet.create({ list: { flex: 1 } })
