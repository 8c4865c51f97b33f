/*
 * Asks on one page for the datasource of a new dataset and then for its kind. The state chosen
 * decides the step: while it is empty the datasources from data are listed, afterwards the kinds.
 * Picking a kind opens NewDSet with both answers and the props that came in.
 */
import { useState } from 'react'
import { ScrollView } from 'react-native'
import {
  type DatasetKind,
  DatasetType,
  type Datasource,
  type Map as OpenMap,
  type Workspace,
} from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { DatasourceSection } from './datasources'
import { KindRow } from './KindRow'

/**
 * Pairs of a shown name and its kind. They are built on each call, so the names come from words()
 * at that moment and not from when the module was loaded.
 */
export function datasetKinds() {
  const { Profile } = words()
  return [
    [Profile.DATASET_TYPE_POINT, DatasetType.POINT],
    [Profile.DATASET_TYPE_LINE, DatasetType.LINE],
    [Profile.DATASET_TYPE_REGION, DatasetType.REGION],
    ['CAD', DatasetType.CAD],
    [Profile.DATASET_TYPE_TEXT, DatasetType.TEXT],
  ] as const
}

interface ChooseDatasourceProps {
  workspace: Workspace
  map: OpenMap
  data?: readonly DatasourceSection[]
  cb?(): void
}

/** Where a new dataset will lie, and what it will hold. */
export function ChooseDatasource({ data = [], ...passedOn }: ChooseDatasourceProps) {
  const { Workspace_Pages } = words()
  const [chosen, setChosen] = useState<DatasourceSection>()

  const title = chosen ? Workspace_Pages.CHOOSE_DATASET_TYPE : Workspace_Pages.CHOOSE_DATASOURCE
  // passedOn holds the props other than data, so workspace, map and cb reach NewDSet unchanged.
  const open = (datasource: Datasource, type: DatasetKind) =>
    NavigationService.navigate('NewDSet', { ...passedOn, datasource, type })
  // In the second step back only clears the choice, which brings the datasources up again; from
  // the first step it leaves the page.
  const backAction = () => (chosen ? setChosen(undefined) : NavigationService.goBack())
  return (
    <Container headerProps={{ title, backAction }}>
      <ScrollView>
        {chosen
          ? datasetKinds().map(([name, type]) => (
              <KindRow key={type} name={name} type={type} onPress={() => open(chosen.datasource, type)} />
            ))
          : data.map((section) => (
              <KindRow key={section.key} name={section.key} onPress={() => setChosen(section)} />
            ))}
      </ScrollView>
    </Container>
  )
}
