/*
 * Reads the layers of a map and shows them as a list with separators. The same read also switches
 * the map control to panning, after the layers have arrived.
 */
import { useRef } from 'react'
import { ScrollView, View } from 'react-native'
import { Action, type MapControl, type Map as OpenMap } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, LayerItem, ListSeparator } from '@/components'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { allLayers } from './mapLayers'

/** The layers of a map. */
export function DataCollection({ map, mapControl }: { map: OpenMap; mapControl: MapControl }) {
  const frame = useRef<ContainerHandle>(null)

  const [rows = []] = useRead(
    () =>
      whileLoading(frame, async () => {
        const layers = await allLayers(map)
        await mapControl?.setAction(Action.PAN)
        // Filters and reshapes in one step: an entry with a number as its type gives a list of one
        // row, another gives an empty list that flatMap drops. The check also narrows type to a
        // number for the rows.
        return layers.flatMap(({ id, name, type }) => (typeof type === 'number' ? [{ id, name, type }] : []))
      }),
    [map, mapControl],
  )

  return (
    <Container ref={frame} headerProps={{ title: words().Workspace_Pages.DATA_COLLECTION }}>
      <ScrollView>
        {rows.map((row) => (
          <View key={row.id}>
            <LayerItem data={row} />
            <ListSeparator />
          </View>
        ))}
      </ScrollView>
    </Container>
  )
}
