/*
 * Lists the layers of the open scene by section, with a switch, a selection and a menu for each,
 * and a button for adding objects. The rows are drawn from the store: a change goes to the engine
 * first, then `refresh` reads the list anew, and the store's new state redraws the page. The layer
 * menu and the adding menu are mounted once beside the list and opened through their refs.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { getThemeAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { LayerManagerItem, MTBtn } from '@/components'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { LayerSection } from '@/screens/layers/manager/LayerSection'
import { refreshLayer3dList, type SceneLayer, store, useStore } from '@/store'
import { ScenePage, type SceneTabProps } from '../ScenePage'
import { AddObjects, type AddObjectsHandle } from './AddObjects'
import { SceneLayerMenu, type SceneLayerMenuHandle } from './SceneLayerMenu'
import { sceneLayerTitle } from './sceneLayerTitle'
import { isPlaceholder } from './sceneMenu'

const refresh = () => store.dispatch(refreshLayer3dList())

/** The layer tab of an open scene. */
export function Layer3DManager(_: SceneTabProps) {
  const sections = useStore(({ layers }) => layers.layer3dList)
  // The key of the selected row. The empty text means none, and can't be mistaken for a row, as
  // each key contains a space.
  const [chosen, setChosen] = useState('')
  const menu = useRef<SceneLayerMenuHandle>(null)
  const adding = useRef<AddObjectsHandle>(null)
  useRead(refresh, [])

  // Terrain has a call of its own; layers of other types share `setVisible`. A layer whose
  // `visible` is missing counts as shown in the list.
  async function show({ name, type }: SceneLayer, visible: boolean) {
    await (type === 'Terrain'
      ? OScene.setTerrainLayerListVisible(name, visible)
      : OScene.setVisible(name, visible))
    // The switch has no state of its own here. Without this it would go on showing what the store
    // held before.
    await refresh()
  }
  return (
    <ScenePage
      tab={1}
      button={
        <MTBtn
          aria-label={words().Application.ADD_OBJECTS}
          image={getToolAssets().list.add}
          onPress={() => void adding.current?.open()}
          style={styles.add}
          imageStyle={styles.icon}
        />
      }
    >
      <ScrollView style={styles.list} refreshControl={<RefreshControl onRefresh={refresh} />}>
        {sections.filter(isFilled).map(({ title, data, index }) => (
          <LayerSection key={index} title={title}>
            {data.map((layer) => {
              // The section belongs to the key because a name may occur in two of them: "0 cache"
              // and "1 cache" are different rows, and selecting one leaves the other alone.
              const key = `${index} ${layer.name}`
              return (
                <LayerManagerItem
                  key={key}
                  layer={{
                    name: layer.name,
                    caption: sceneLayerTitle(layer),
                    isVisible: layer.visible !== false,
                  }}
                  images={imagesOf(layer)}
                  isSelected={chosen === key}
                  setLayerVisible={isPlaceholder(layer) ? undefined : (visible) => void show(layer, visible)}
                  onAllPress={() => setChosen(chosen === key ? '' : key)}
                  onToolPress={() => menu.current?.open(layer)}
                />
              )
            })}
          </LayerSection>
        ))}
      </ScrollView>
      <SceneLayerMenu ref={menu} />
      <AddObjects ref={adding} />
    </ScenePage>
  )
}

/**
 * Keeps a title from standing over nothing. A placeholder counts as a layer, so its section stays,
 * and with it the menu entry that adds the first real one.
 */
const isFilled = ({ data }: { data: readonly SceneLayer[] }) => data.length > 0

/**
 * The plain picture comes first, its white or selected form second. Types other than Terrain,
 * IMAGEFILE and KML get the normal pair.
 */
function imagesOf({ type }: SceneLayer) {
  const { terrain, terrainWhite } = getToolAssets().layer
  if (type === 'Terrain') return [terrain, terrainWhite] as const
  const { layer3dType } = getThemeAssets()
  const kind = type === 'IMAGEFILE' ? 'image' : type === 'KML' ? 'kml' : 'normal'
  return [layer3dType[`layer3d_type_${kind}`], layer3dType[`layer3d_type_${kind}_selected`]] as const
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  add: { width: 48, height: 44 },
  icon: { width: 26, height: 26 },
})
