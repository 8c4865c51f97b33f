/*
 * Asks for a name and makes a dataset of the given kind, then puts it on the map as a new layer.
 * The checks come first, so a refused name or a read-only source leaves nothing behind. Once the
 * layer stands, it gets its caption, the map goes to the select action and is redrawn, and the
 * page closes.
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
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { allLayers } from './mapLayers'
import { makeDataset } from './NewDSet'
import { SecureInput } from './SecureInput'
import { texts } from './texts'

export interface AddLayerParams {
  map: OpenMap
  mapControl: MapControl
  datasource: Datasource
  /** Kind of the new dataset. */
  type: DatasetKind
}

/** An empty layer for what is drawn next. */
export function AddLayer() {
  const { map, mapControl, datasource, type } = usePageParams<AddLayerParams>() as AddLayerParams
  const [name, setName] = useState('')

  async function make() {
    if (!name) return Toast.show(texts.enterLayerName)
    if (await datasource.isReadOnly()) return Toast.show(texts.sourceReadOnly)
    // Captions are compared exactly, so names that differ only in case count as different.
    if ((await allLayers(map)).some(({ caption }) => caption === name)) return Toast.show(texts.layerExists)
    const dataset = await makeDataset(datasource, name, type)
    const layer = dataset && (await map.addLayer(dataset, true))
    if (!layer) {
      // If the dataset was made but the map didn't take it, it is deleted again, or it would stay
      // in the source without a layer. If no dataset was made, there is no name and nothing to
      // delete.
      const left = await dataset?.getName()
      if (left) await datasource.deleteDataset(left)
      return Toast.show(texts.newLayerNotMade)
    }
    // Sets the typed name as the caption, which is what the check for existing layers compares
    // next time.
    await layer.setCaption(name)
    await mapControl.setAction(Action.SELECT)
    await map.refresh()
    Toast.show(texts.newLayerMade)
    NavigationService.goBack('AddLayer')
  }
  return (
    <Container headerProps={{ title: texts.newLayer }}>
      <View style={styles.form}>
        <SecureInput placeholder={texts.enterLayerName} textChange={setName} onSubmit={() => void make()} />
        <BtnTwo text={texts.confirm} btnClick={() => void make()} />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({ form: { padding: 30, gap: 60, alignItems: 'center' } })
