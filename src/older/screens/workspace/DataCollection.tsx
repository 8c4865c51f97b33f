import { useEffect, useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { Action, type MapControl, type Map as OpenMap } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, LayerItem, ListSeparator } from '@/components'
import { words } from '@/language'
import { allLayers } from './mapLayers'
import { whileLoading } from './whileLoading'

interface Row {
  id: string
  name: string
  type: number
}

/** The layers of a map. */
export function DataCollection({ map, mapControl }: { map: OpenMap; mapControl: MapControl }) {
  const [rows, setRows] = useState<Row[]>([])
  const frame = useRef<ContainerHandle>(null)

  useEffect(() => {
    async function read() {
      const layers = await allLayers(map)
      setRows(layers.flatMap(({ id, name, type }) => (typeof type === 'number' ? [{ id, name, type }] : [])))
      await mapControl?.setAction(Action.PAN)
    }
    void whileLoading(frame, read)
  }, [map, mapControl])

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
