/*
 * Asks for a name and makes a dataset of the given type in the given datasource. The form checks
 * the name and leaves the making to makeDataset, which is exported and depends on no page. On
 * success the caller is told before the page closes; otherwise a message appears and the form
 * stays open.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { type DatasetKind, DatasetVectorInfo, type Datasource } from '@/bridge/EngineBridge'
import { Button, Container, Input } from '@/components'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

/** Makes a dataset under a free name. */
export async function makeDataset(datasource: Datasource, wanted: string, type: DatasetKind) {
  // The datasource may answer with another name than the wanted one, and it is this answer that
  // the dataset gets.
  const name = await datasource.getAvailableDatasetName(wanted)
  const info = name && (await new DatasetVectorInfo().createObjByNameType(name, type))
  // Undefined stands for a failure at any of the steps: no name, no description or no dataset
  // made.
  return info ? datasource.createDatasetVector(info) : undefined
}

interface NewDSetProps {
  datasource: Datasource
  type: DatasetKind
  cb?(): void
}

export function NewDSet({ datasource, type, cb }: NewDSetProps) {
  const { Workspace_Pages, Prompt, Profile } = words()
  const [name, setName] = useState('')
  const [once] = useState(oneAtATime)
  async function make() {
    // Blanks go before the check, so a name of nothing but blanks counts as missing.
    const wanted = withoutBlanks(name)
    if (!wanted) return Toast.show(Profile.ENTER_DATASET_NAME)
    const dataset = await makeDataset(datasource, wanted, type)
    if (!dataset) return Toast.show(Workspace_Pages.DATASET_NOT_MADE)
    Toast.show(Workspace_Pages.DATASET_MADE)
    cb?.()
    // Also the page on which its datasource was chosen.
    NavigationService.goBack('ChooseDatasource')
  }
  return (
    <Container headerProps={{ title: Profile.NEW_DATASET }}>
      <View style={styles.form}>
        <Input
          accessibilityLabel={Profile.ENTER_DATASET_NAME}
          placeholder={Profile.ENTER_DATASET_NAME}
          onChangeText={setName}
          onSubmitEditing={() => void once(make)}
        />
        <Button title={Prompt.CONFIRM} onPress={() => void once(make)} />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({ form: { padding: 16, gap: 16 } })
