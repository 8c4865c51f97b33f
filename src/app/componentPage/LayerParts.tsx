/*
 * Lists the layers that the engine reports for the open map, with the toolbar and the tab bar that
 * go with them. Rows and button share one function to read the list again. Selection goes through
 * the rows' handles, and a single toolbar serves all rows, being given the layer when it opens.
 */
import { useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { Button } from '@/components'
import { useRead } from '@/components/useRead'
import type { LayerItemHandle } from '@/older/screens/layers/LayerManager_item'
import { LayerAttributeTab, LayerManager_item, LayerManager_tolbar } from '@/screens/layers/manager'
import type { LayerToolbarHandle } from '@/screens/layers/manager/LayerManager_tolbar'
import { Sample } from './Sample'
import { say } from './say'

/** What lists of layers and their tables are made of, on the map that is open above. */
export function LayerParts() {
  const menu = useRef<LayerToolbarHandle>(null)
  // Held in state without a setter so that the same Map lasts as long as the component; changing
  // it causes no render.
  const [items] = useState(() => new Map<string, LayerItemHandle>())
  // `layers` is an empty list while there is no result, so the first render draws no rows.
  const [layers = [], getLayers] = useRead(() => OMap.getLayersByType(), [])
  return (
    <Sample name="LayerManager_item: swipeEnabled, hasSelected, LayerManager_tolbar: MAP_MAX_SCALE, LayerAttributeTab">
      <Button title="getLayers" onPress={() => void getLayers()} />
      <View style={styles.box}>
        {layers.map((layer) => (
          <LayerManager_item
            key={layer.name}
            layer={layer}
            isSelected={false}
            swipeEnabled
            hasSelected
            ref={(item) => void (item ? items.set(layer.name, item) : items.delete(layer.name))}
            onOpen={({ name }) => say(name)}
            getLayers={getLayers}
            onAllPress={() => {
              // Makes the selection exclusive: with Roads and Trees listed, pressing Roads sets
              // true on Roads and false on Trees. The ref callback adds a row on mounting and
              // removes it on unmounting, so the loop meets mounted rows only. Names must be
              // unique, as they are both key and React key.
              for (const [name, item] of items) item.setSelected(name === layer.name)
            }}
            onToolPress={() => menu.current?.open(layer, 'MAP_MAX_SCALE')}
          />
        ))}
        <LayerAttributeTab btns={['add', 'edit', 'delete', 'addImageVideo']} delete={() => say('delete')} />
        <LayerManager_tolbar ref={menu} refresh={async () => undefined} />
      </View>
    </Sample>
  )
}

const styles = StyleSheet.create({
  box: { width: '100%', minHeight: 480, borderWidth: 1, borderColor: '#DBDFE5' },
})
