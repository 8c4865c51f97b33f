/*
 * There are two ways to a system here: a data source and then one of its datasets, or a file whose
 * text the engine reads. Both end in `onChoose`, with an item made from the facts that were found,
 * and those facts are shown below the rows. A dataset and a file exclude each other, so taking one
 * clears the other.
 */
import { useState } from 'react'
import { ScrollView } from 'react-native'
import { type CoordSysItem, type SystemFacts as Facts, OProcess } from '@/bridge/EngineBridge'
import type { PopModalListHandle } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { pickFiles } from '@/platform/files/doors'
import { Toast } from '@/utils/toast'
import { FormSection } from './FormFrame'
import { SystemFacts } from './SystemFacts'
import { type DatasetChoice, type DatasourceChoice, vectorDatasets } from './vectorDatasets'

interface CopySystemProps {
  /**
   * A function, because the list is mounted by the parent and its ref is still empty during the
   * first render. It is asked for at the moment of use.
   */
  wheel: () => PopModalListHandle | null
  onChoose: (system: CoordSysItem) => void
}

/**
 * The type becomes the item's `value`, which ProjectionTransformationPage later sends as
 * `coordSysType`. The name is only for showing.
 */
const itemOf = ({ coordName, priCoordSysType }: Facts): CoordSysItem => ({
  title: coordName,
  value: priCoordSysType,
})

/** Takes over the coordinate system of a dataset, or of a file that holds the text of one. */
export function CopySystem({ wheel, onChoose }: CopySystemProps) {
  const [dataSource, setDataSource] = useState<DatasourceChoice>()
  const [dataSet, setDataSet] = useState<DatasetChoice>()
  const [file, setFile] = useState<{ name: string; facts: Facts }>()
  const { Analyst_Labels, Analyst_Prompt, Application, Map_Settings, Prompt } = words()

  async function chooseDatasource() {
    wheel()?.ask(await vectorDatasets(), dataSource?.key, (chosen) => {
      setDataSource(chosen)
      // The old dataset belongs to the source that was just replaced.
      setDataSet(undefined)
    })
  }
  function chooseDataset() {
    if (!dataSource) return Toast.show(Analyst_Prompt.SELECT_DATA_SOURCE_FIRST)
    wheel()?.ask(dataSource.data, dataSet?.key, (chosen) => {
      setDataSet(chosen)
      // `facts` prefers the file, so one left here would hide the facts of the new dataset.
      setFile(undefined)
      if (!chosen) return
      if (chosen.coordParams.priCoordSysType) onChoose(itemOf(chosen.coordParams))
      else Toast.show(Application.NO_SYSTEM)
    })
  }
  async function chooseFile() {
    const [chosen] = await pickFiles({ accept: '.prj,.xml' })
    if (!chosen) return
    // State changes only once the text has been read as a system. A file that can't be read leaves
    // the earlier choice and its facts as they were, and so does picking none.
    const facts = await OProcess.getCoordSysFromText(await chosen.text())
    if (!facts) return Toast.show(Prompt.ILLEGAL_COORDSYS)
    setFile({ name: chosen.name, facts })
    setDataSet(undefined)
    onChoose(itemOf(facts))
  }

  const facts = file?.facts ?? dataSet?.coordParams
  return (
    <ScrollView>
      <FormSection title={Analyst_Labels.SOURCE_DATA}>
        <SettingRow
          title={Analyst_Labels.DATA_SOURCE}
          value={dataSource?.key ?? ''}
          withArrow
          onPress={() => void chooseDatasource()}
        />
        <SettingRow
          title={Analyst_Labels.DATA_SET}
          value={dataSet?.title ?? ''}
          withArrow
          onPress={chooseDataset}
        />
        <SettingRow
          title={Map_Settings.FROM_FILE}
          value={file?.name ?? ''}
          withArrow
          onPress={() => void chooseFile()}
        />
      </FormSection>
      {facts && (
        <FormSection title={Analyst_Labels.TARGET_COORDS}>
          <SystemFacts {...facts} />
        </FormSection>
      )}
    </ScrollView>
  )
}
