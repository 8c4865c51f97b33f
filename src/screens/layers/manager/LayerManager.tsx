/*
 * Shows the layers of the open map in three sections, marks, layers and base map, and lets the
 * user select, show, hide, sort and style them. The rows come from the store. Each handler changes
 * the engine first and then calls refresh, which loads the store anew and so redraws the rows. The
 * menu of a single layer and the menu for moving are opened through refs, and both work on the
 * layer they were opened for. On mounting, the first reading is shown, and an empty map may then
 * get a base map.
 */
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { type LayerRecord, OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, LayerManagerItem, PopMenu, type PopMenuHandle } from '@/components'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { whileLoading } from '@/components/whileLoading'
import { isOwn } from '@/constants/ConstOnline'
import { words } from '@/language'
import { marksShown } from '@/screens/map/dressMap'
import { layerTitle } from '@/screens/map/layerTitle'
import { MapToolbar } from '@/screens/map/MapToolbar'
import { mapWays, useCurrentMapModule } from '@/screens/map/mapModule'
import { accountBaseMaps, getLayers, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { noData } from '@/utils/whyEmpty'
import { LayerUtils } from '../LayerUtils'
import { LayerGroup } from './LayerGroup'
import { LayerManager_tolbar, type LayerToolbarHandle } from './LayerManager_tolbar'
import { LayerSection } from './LayerSection'
import { makeCurrent, openStyle } from './layerCommands'
import { type Move, moveLayer } from './moveLayer'
import { newMarks } from './newMarks'
import { type LayerRow, type LayerSections, sectionsOf } from './sections'

/** The layer tab of an open map. It shows what the engine says, and reads it anew after every change. */
export function LayerManager({ type = GLOBAL.Type }: { type?: string }) {
  const title = useCurrentMapModule()?.chunk?.title
  // This list also goes to each LayerGroup as its version, so a new list makes opened groups read
  // their children again.
  const layers = useStore((state) => state.layers.layers)
  const currentLayer = useStore((state) => state.layers.currentLayer)
  /** Marks that arrived later would push the rows away from under a finger. */
  const [isWhole, setWhole] = useState(false)
  const frame = useRef<ContainerHandle>(null)
  const toolbar = useRef<LayerToolbarHandle>(null)
  const moves = useRef<PopMenuHandle>(null)
  // The layer whose move menu was opened last, and where that menu stands. It stays set after the
  // menu closes.
  const [moving, setMoving] = useState<{ layer: LayerRow; place: { x: number; y: number } }>()
  const sections = sectionsOf(layers)
  const { Map_Layer, Map_Attribute, Prompt } = words()

  // Reads the top level into the store. With a layer given, it also answers that layer as it is
  // now, found by its path; a layer inside a group is looked up in its group. The answer is
  // undefined when the path is no longer there.
  async function refresh(layer?: LayerRow): Promise<LayerRow | undefined> {
    const all = await store.dispatch(getLayers())
    if (!layer) return undefined
    const found = layer.groupName ? await OMap.getLayersByGroupPath(layer.groupName) : all
    return found.find(({ path }) => path === layer.path)
  }
  useEffect(() => {
    // Base maps that the user added are told from other pictures by the names of their layers.
    LayerUtils.setBaseMap(
      accountBaseMaps(store.getState())
        .filter(isOwn)
        .map(({ layerName }) => layerName),
    )
    // The callback runs as soon as the first reading is over, before a base map is added, so
    // opening one doesn't hold up the list.
    void begin(() => {
      setWhole(true)
      frame.current?.setLoading(false)
    })
  }, [])

  async function show(layer: LayerRow, visible: boolean) {
    // A layer without a path can't be addressed in the engine, so the tap only gives a hint.
    if (!layer.path) return Toast.show(Prompt.CHANGE_BASE_MAP)
    // Sublayers take the state that was asked for, whatever their own was, one after the other.
    for (const each of [layer, ...(layer.subLayers ?? [])]) await setVisible(each, visible)
    await refresh()
  }
  // An empty section doesn't count as all visible; every alone would say true for it.
  const isAllVisible = sections.layers.length > 0 && sections.layers.every(({ isVisible }) => isVisible)
  const showAll = () =>
    whileLoading(frame, async () => {
      // Touches only the layers that differ from the goal. With one visible and one hidden layer
      // isAllVisible is false, so just the hidden one is switched on; once both are visible, the
      // next press hides both.
      for (const layer of sections.layers)
        if (layer.isVisible === isAllVisible) await setVisible(layer, !isAllVisible)
      await refresh()
    })

  async function press(layer: LayerRow) {
    // A layer that was never renamed is given up by a second tap.
    const isGivenUp = currentLayer.caption === layer.name
    // The selected row is recognised by comparing the caption of the current layer with the name
    // of this one, so a renamed layer stays selected on a second tap.
    await makeCurrent(isGivenUp ? undefined : layer)
    await makeEditable(layer)
  }
  async function pressIcon(layer: LayerRow) {
    await makeCurrent(layer)
    // The style opens only in map modules whose layer menu offers it; elsewhere the icon just
    // selects the layer.
    if (mapWays().layerMenu?.includes('style')) await openStyle(layer)
    await makeEditable(layer)
  }
  async function makeEditable({ path }: LayerRow) {
    if (path) await OMap.setLayerEditable(path, true)
    // Runs without a path too, since the callers rely on this reading to show their own change.
    await refresh()
  }

  async function move(way: Move) {
    if (!moving) return
    const { layer, place } = moving
    // The order is taken from the layers of this render, so the reading afterwards is needed
    // before another step can start from the right order.
    const isMoved = await moveLayer(layer, way, layers)
    await refresh()
    // At either end there is no further step to take, so the menu isn't opened again.
    if (way === 'top' || way === 'bottom') return
    // The menu goes along with its row, so that one finger moves a layer several steps.
    const step = isMoved ? { up: -rowHeight, down: rowHeight }[way] : 0
    // Going up from y 200 puts the menu at 143, and a second step at 86. A layer that couldn't
    // move leaves it in place.
    const next = { layer, place: { ...place, y: place.y + step } }
    // The shifted place is kept, because the next step counts from it and not from the first long
    // press.
    setMoving(next)
    moves.current?.setVisible(true, next.place)
  }

  // Takes the section first and gives back the renderRow of LayerGroup, so that children in an
  // opened group get the same menu and gestures as their section.
  const list = (section: keyof LayerSections) => (layer: LayerRow, depth: number) => (
    <LayerManagerItem
      layer={layer}
      title={layerTitle(layer)}
      depth={depth}
      isSelected={currentLayer.name === layer.name}
      setLayerVisible={(visible) => void show(layer, visible)}
      onAllPress={() => void press(layer)}
      onPress={mapWays().keepsCurrentLayer ? undefined : () => void pressIcon(layer)}
      onToolPress={() => toolbar.current?.open(layer, section)}
      onLongPress={
        section === 'layers'
          ? (place) => {
              // Only rows of the middle section come here; marks and base maps have no long press
              // and can't be sorted.
              setMoving({ layer, place })
              moves.current?.setVisible(true, place)
            }
          : undefined
      }
    />
  )

  const { icon_edit } = getThemeAssets().publicAssets
  const { icon_visible, icon_invisible } = getPublicAssets().common
  // The order of these keys is the order of the sections on the screen.
  const heads = {
    marks: {
      title: Map_Layer.PLOTS,
      button: {
        title: Map_Attribute.ATTRIBUTE_FIELD_ADD,
        image: icon_edit,
        action: () => void newMarks(refresh),
      },
    },
    layers: {
      title: `${Map_Layer.LAYERS} ${Prompt.LONG_PRESS_TO_SORT}`,
      button: {
        title: isAllVisible ? Map_Layer.NOT_VISIBLE : Map_Layer.VISIBLE,
        image: isAllVisible ? icon_invisible : icon_visible,
        action: () => void showAll(),
      },
    },
    baseMap: { title: Map_Layer.BASEMAP, button: undefined },
  }
  return (
    <Container
      ref={frame}
      initWithLoading
      headerProps={{ title, withoutBack: true, titleAtStart: true }}
      bottomBar={<MapToolbar type={type} initIndex={1} />}
      onOverlayPress={() => NavigationService.navigate('MapView')}
    >
      <ScrollView style={styles.list} refreshControl={<RefreshControl onRefresh={refresh} />}>
        {(isWhole ? (Object.keys(heads) as (keyof LayerSections)[]) : []).map((section) => {
          const { title: name, button } = heads[section]
          return (
            <LayerSection
              key={section}
              title={name}
              button={button}
              emptyText={sections[section].length > 0 ? undefined : whyNone(section)}
            >
              {sections[section].map((layer) => (
                <LayerGroup key={layer.name} layer={layer} version={layers} renderRow={list(section)} />
              ))}
            </LayerSection>
          )
        })}
      </ScrollView>
      <LayerManager_tolbar ref={toolbar} refresh={refresh} />
      <PopMenu
        ref={moves}
        title={moving && layerTitle(moving.layer)}
        data={[
          { title: Map_Layer.LAYERS_MOVE_UP, action: () => void move('up') },
          { title: Map_Layer.LAYERS_MOVE_DOWN, action: () => void move('down') },
          { title: Map_Layer.LAYERS_TOP, action: () => void move('top') },
          { title: Map_Layer.LAYERS_BOTTOM, action: () => void move('bottom') },
        ]}
      />
    </Container>
  )
}

/**
 * How far the move menu shifts for one step. It is a fixed number and not measured, so it doesn't
 * follow a change in the height of the rows.
 */
const rowHeight = 57

/** Marks are begun by the button of their head, and while others work on the map nothing is added to it. */
function whyNone(section: keyof LayerSections): string {
  const { Application, Map_Label, Map_Main_Menu } = words()
  if (section !== 'layers' || GLOBAL.coworkMode) return Application.NO_DATA
  // Closer than in a list of its own: the base map follows.
  return noData(Map_Label.MAP, Map_Main_Menu.OPEN).replace('\n\n', '\n')
}

/** A map without any layer gets a base map. Without a network it may stay without. */
async function begin(show: () => void): Promise<void> {
  // Waited for before the first reading, so that the marks are there when the rows appear.
  await marksShown()
  // The rows are revealed even when the reading fails; the failure still ends this function, so no
  // base map is added then.
  const layers = await store.dispatch(getLayers()).finally(show)
  const { emptyMapGets = 'usual' } = mapWays()
  if (layers.length > 0 || emptyMapGets === 'nothing') return
  // The usual map passes no index and leaves the choice to addBaseMap; any other value of the
  // module is handed on as the index.
  const index = emptyMapGets === 'usual' ? undefined : emptyMapGets
  // A base map that can't be opened is only logged, so the reading below still takes place.
  await LayerUtils.addBaseMap([], undefined, index, false).catch((error) =>
    console.warn(`The base map can't be opened: ${error}`),
  )
  await store.dispatch(getLayers())
}

/**
 * The layer is addressed by its path and its media by the name. A failure of the media is ignored,
 * while a failure of the layer itself reaches the caller.
 */
async function setVisible({ name, path }: LayerRecord, visible: boolean): Promise<void> {
  await OMap.setLayerVisible(path, visible)
  // Photos and videos of its objects follow the layer.
  await OMediaCollector[visible ? 'showMedia' : 'hideMedia'](name).catch(() => undefined)
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
})
