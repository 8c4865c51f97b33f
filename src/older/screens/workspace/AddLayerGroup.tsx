/*
 * Makes a named group out of chosen layers of a map. The read delivers the map together with its
 * layers, so make calls addLayerGroup on the same map that the list came from. Presses on the list
 * collect entries in chosen, and the button in the header checks name and choice before it creates
 * anything. On success cb runs first and then the page goes back; after a refusal or a failure the
 * page stays, with name and choice kept.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import type { LayerEntry, MapControl } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, Input, TextBtn } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { LayerChoices } from './LayerChoices'

/** Makes a group out of layers of the map. */
export function AddLayerGroup({ mapControl, cb }: { mapControl: MapControl; cb?(): void }) {
  const { Workspace_Pages, Prompt, Analyst_Labels } = words()
  const [chosen, setChosen] = useState<LayerEntry[]>([])
  const [name, setName] = useState('')
  const frame = useRef<ContainerHandle>(null)
  // Kept in state so that renders share one guard; a new one per render would know nothing of a
  // make that is still running.
  const [once] = useState(oneAtATime)

  // The default stands in until the read is done: no map yet, and an empty list.
  const [{ map, layers } = { layers: [] }] = useRead(
    () =>
      whileLoading(frame, async () => {
        const map = await mapControl?.getMap()
        // A missing map or a missing answer becomes an empty list, so the page can render without
        // a check of its own.
        return { map, layers: (await map?.getLayersByType()) ?? [] }
      }),
    [mapControl],
  )

  const toggle = (layer: LayerEntry) =>
    setChosen((before) => {
      // Layers are matched by id, not by object. A shorter list after the filter means a second
      // press, which takes the layer out; a first press appends it, so make passes the layers on
      // in the order of the presses.
      const others = before.filter(({ id }) => id !== layer.id)
      return others.length < before.length ? others : [...before, layer]
    })
  async function make() {
    // Both the test and the engine get the result of withoutBlanks, not the text as typed.
    const wanted = withoutBlanks(name)
    if (!wanted) return Toast.show(Workspace_Pages.ENTER_GROUP_NAME)
    if (chosen.length === 0) return Toast.show(Workspace_Pages.CHOOSE_LAYERS_FIRST)
    // chosen holds entries of the list, while addLayerGroup takes the engine's layers inside them.
    const given = chosen.map(({ layer }) => layer)
    const isMade = await whileLoading(frame, async () => map?.addLayerGroup(wanted, given), Prompt.CREATING)
    // Without a map the optional call gives undefined, so anything but true counts as a failure.
    if (isMade !== true) return Toast.show(Workspace_Pages.GROUP_NOT_MADE)
    Toast.show(Workspace_Pages.GROUP_MADE)
    cb?.()
    NavigationService.goBack('AddLayerGroup')
  }

  const label = [styles.label, { fontSize: size.fontSize.fontSizeMd }]
  return (
    <Container
      ref={frame}
      headerProps={{
        title: Workspace_Pages.NEW_GROUP,
        headerRight: <TextBtn btnText={Analyst_Labels.ADD} btnClick={() => void once(make)} />,
      }}
    >
      <ScrollView keyboardShouldPersistTaps="handled">
        <View style={styles.name}>
          <Text style={label}>{Workspace_Pages.GROUP_NAME}</Text>
          <Input
            accessibilityLabel={Workspace_Pages.GROUP_NAME}
            placeholder={Workspace_Pages.ENTER_GROUP_NAME}
            onChangeText={setName}
          />
        </View>
        <Text style={[label, styles.below]}>{Prompt.CHOOSE_LAYER}</Text>
        <LayerChoices layers={layers} chosen={chosen.map(({ id }) => id)} onPress={toggle} />
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  name: { padding: 16, gap: 8 },
  label: { color: look.quiet, textAlign: 'left' },
  below: { paddingHorizontal: 16, paddingBottom: 8 },
})
