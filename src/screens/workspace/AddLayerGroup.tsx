/*
 * Lets the user pick layers of the open map, type a name and have the map put those layers into a
 * new group. The map and its layers are read when the map control is known, and taps on the list
 * build up the chosen entries in state. The add button checks the input, hands the chosen layers
 * to the map, and on success runs the caller's callback before leaving the page.
 */
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import type { LayerEntry, MapControl, Map as OpenMap } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, Input, TextBtn } from '@/components'
import { look } from '@/components/look'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { LayerChoices } from './LayerChoices'
import { texts } from './texts'
import { whileLoading } from './whileLoading'

/** Makes a group out of layers of the map. */
export function AddLayerGroup() {
  const { mapControl, cb } = usePageParams<{ mapControl: MapControl; cb?(): void }>()
  const [map, setMap] = useState<OpenMap>()
  const [layers, setLayers] = useState<LayerEntry[]>([])
  const [chosen, setChosen] = useState<LayerEntry[]>([])
  const [name, setName] = useState('')
  const frame = useRef<ContainerHandle>(null)

  useEffect(() => {
    async function read() {
      const open = await mapControl?.getMap()
      setMap(open)
      // Without an open map the list becomes empty rather than undefined.
      setLayers((await open?.getLayersByType()) ?? [])
    }
    void whileLoading(frame, read)
  }, [mapControl])

  const toggle = (layer: LayerEntry) =>
    setChosen((before) => {
      // Entries are matched by id, not by reference. A shorter list means the layer was chosen
      // already, so it is dropped; otherwise it goes to the end, which keeps the order of the
      // taps. With A and B chosen, tapping A leaves B, and tapping A again gives B, A.
      const others = before.filter(({ id }) => id !== layer.id)
      return others.length < before.length ? others : [...before, layer]
    })
  async function make() {
    if (!name.trim()) return Toast.show(texts.enterGroupName)
    if (chosen.length === 0) return Toast.show(texts.chooseLayersFirst)
    frame.current?.setLoading(true, texts.making)
    const given = chosen.map(({ layer }) => layer)
    const isMade = await map?.addLayerGroup(name, given)
    frame.current?.setLoading(false)
    // Without a map the optional call gives undefined, which ends here too. The page stays open
    // with its input, so the user can try again.
    if (isMade !== true) return Toast.show(texts.groupNotMade)
    Toast.show(texts.groupMade)
    cb?.()
    NavigationService.goBack('AddLayerGroup')
  }

  const label = [styles.label, { fontSize: size.fontSize.fontSizeMd }]
  return (
    <Container
      ref={frame}
      headerProps={{
        title: texts.newGroup,
        headerRight: <TextBtn btnText={texts.add} btnClick={() => void make()} />,
      }}
    >
      <ScrollView keyboardShouldPersistTaps="handled">
        <View style={styles.name}>
          <Text style={label}>{texts.groupName}</Text>
          <Input
            accessibilityLabel={texts.groupName}
            placeholder={texts.enterGroupName}
            onChangeText={setName}
          />
        </View>
        <Text style={[label, styles.below]}>{texts.chooseLayers}</Text>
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
