/*
 * Makes a dataset in the given datasource and puts it on the map as a layer captioned with the
 * typed name. An empty name, a read-only datasource and a taken caption are turned away before
 * anything is created. After that, a failure to get a layer has to clean up the dataset. The text
 * field and the button run the same make through one shared guard.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import {
  Action,
  type DatasetKind,
  type Datasource,
  type MapControl,
  type Map as OpenMap,
} from '@/bridge/EngineBridge'
import { BtnTwo, Container } from '@/components'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { allLayers } from './mapLayers'
import { makeDataset } from './NewDSet'
import { SecureInput } from './SecureInput'

export interface AddLayerParams {
  map: OpenMap
  mapControl: MapControl
  datasource: Datasource
  /** Kind of the new dataset. */
  type: DatasetKind
}

/** An empty layer for what is drawn next. */
export function AddLayer({ map, mapControl, datasource, type }: AddLayerParams) {
  const { Workspace_Pages, Prompt } = words()
  const [name, setName] = useState('')
  const [once] = useState(oneAtATime)

  async function make() {
    if (!name) return Toast.show(Workspace_Pages.ENTER_LAYER_NAME)
    if (await datasource.isReadOnly()) return Toast.show(Workspace_Pages.DATASOURCE_READ_ONLY)
    // Looks at captions because the new layer gets its name as a caption below. The comparison is
    // exact, so 'roads' passes beside 'Roads'.
    if ((await allLayers(map)).some(({ caption }) => caption === name))
      return Toast.show(Workspace_Pages.LAYER_EXISTS)
    const dataset = await makeDataset(datasource, name, type)
    // Without a dataset, addLayer isn't called and layer is falsy as well, so one test below
    // covers both failures.
    const layer = dataset && (await map.addLayer(dataset, true))
    if (!layer) {
      // A dataset that got no layer would stay behind in the datasource. It is deleted by the name
      // it reports itself, and if there is no dataset there is nothing to delete.
      const left = await dataset?.getName()
      if (left) await datasource.deleteDataset(left)
      return Toast.show(Workspace_Pages.LAYER_NOT_MADE)
    }
    // From here on the check above finds this name and refuses it for another layer.
    await layer.setCaption(name)
    await mapControl.setAction(Action.SELECT)
    await map.refresh()
    Toast.show(Workspace_Pages.LAYER_MADE)
    NavigationService.goBack('AddLayer')
  }
  return (
    <Container headerProps={{ title: Workspace_Pages.NEW_LAYER }}>
      <View style={styles.form}>
        <SecureInput
          placeholder={Workspace_Pages.ENTER_LAYER_NAME}
          textChange={setName}
          onSubmit={() => void once(make)}
        />
        <BtnTwo text={Prompt.CONFIRM} btnClick={() => void once(make)} />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({ form: { padding: 30, gap: 60, alignItems: 'center' } })
