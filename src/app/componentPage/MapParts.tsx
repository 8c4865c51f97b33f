/*
 * Draws an open map inside a navigator with the toolbars and dialogs that lie over it, and offers
 * buttons for what tools would otherwise open. The map module is put in the store before anything
 * below renders. The buttons reach their targets by refs, by the shared `dialogsOnMap`, or through
 * the toolbox and its tool modules. Under the map stand the layer tab, the layer parts and a
 * MenuList in a box whose height it can change.
 */
import { NavigationContainer } from '@react-navigation/native'
import { useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { OVMapView } from '@/bridge/EngineBridge'
import { Button } from '@/components'
import { ChunkType } from '@/constants/ChunkType'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import {
  AnalystMapRecommend,
  type AnalystMapRecommendHandle,
} from '@/older/screens/analysis/AnalystMapRecommend'
import { AIFunctionToolbar } from '@/older/screens/map/AIFunctionToolbar'
import {
  AIMapSuspensionDialog,
  type AIMapSuspensionDialogHandle,
} from '@/older/screens/map/AIMapSuspensionDialog'
import { MapNavIcon } from '@/older/screens/map/MapNavIcon'
import { MapNavMenu } from '@/older/screens/map/MapNavMenu'
import { MenuList, type MenuListPage } from '@/older/screens/map/MenuList'
import { FloorListView } from '@/older/screens/navigation/FloorListView'
import { LocationView, type LocationViewHandle } from '@/older/screens/navigation/LocationView'
import { LayerManager_tab, ModifiedDialog, type ModifiedDialogHandle } from '@/screens/layers/manager'
import { dialogsOnMap } from '@/screens/map/dialogsOnMap'
import { MapDialogs } from '@/screens/map/MapDialogs'
import { MenuAlertDialog, type MenuAlertDialogHandle } from '@/screens/map/MenuAlertDialog'
import { slot } from '@/screens/map/slot'
import { ToolBar } from '@/screens/map/toolbar/ToolBar'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { functionExample, functionExampleAction } from '@/screens/map/toolbar/tools/functionExample'
import { themeAction, themeModule } from '@/screens/map/toolbar/tools/theme'
import { persistor, StoreProvider, setCurrentMapModule, setMapModule, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { MapARConfig } from '../mapModules/configurations'
import { CardStack } from '../navigator/CardStack'
import { LayerParts } from './LayerParts'
import { Sample } from './Sample'
import { say } from './say'

/** What lies over an open map, also what only tools ask for. */
export function MapParts() {
  // Dispatched from a state initializer so that the store is ready in the first render, before the
  // children read it. The list of modules goes first because the current module is an index into
  // it, and 0 is the one entry given.
  useState(() => {
    store.dispatch(setMapModule([MapARConfig]))
    store.dispatch(setCurrentMapModule(0))
  })
  // OpenMap is handed to the stack as a component, so the navigator mounts it, within both the
  // store and the navigation context. The container's document title is switched off to keep
  // navigation from renaming the browser tab.
  return (
    <>
      <Sample name="MapNavMenu, MapNavIcon, AIFunctionToolbar, and dialogs that tools open">
        <View style={styles.page}>
          <StoreProvider store={store} persistor={persistor}>
            <NavigationContainer documentTitle={{ enabled: false }}>
              <CardStack pages={[{ name: 'MapView', component: OpenMap }]} entranceOf={() => 'fade'} />
            </NavigationContainer>
          </StoreProvider>
        </View>
      </Sample>
      <Sample name="LayerManager_tab">
        <View style={styles.box}>
          <LayerManager_tab mapChange={() => say('mapChange')} />
        </View>
      </Sample>
      <LayerParts />
      <Sample name="MenuList">
        <Box />
      </Sample>
    </>
  )
}

/**
 * Later siblings are painted over earlier ones, so the map view comes first and the parts that lie
 * over it follow. `dialogsOnMap` is also the toolbar's `screen`, so tools and the buttons here go
 * through the same object.
 */
function OpenMap() {
  // These handles are for dialogs that this component opens itself; the input and save dialogs
  // have none here and are reached through `dialogsOnMap`.
  const hint = useRef<AIMapSuspensionDialogHandle>(null)
  const menu = useRef<MenuAlertDialogHandle>(null)
  const place = useRef<LocationViewHandle>(null)
  const changed = useRef<ModifiedDialogHandle>(null)
  const starts = useRef<AnalystMapRecommendHandle>(null)
  const { TOOLS_NAME, TOOLS_REMARKS, STYLE_EDIT } = words().Map_Main_Menu
  const ask = () =>
    dialogsOnMap.setInputDialogVisible(true, {
      // Reports the name, then hides the dialog by the same call that showed it.
      confirmAction(name) {
        say(name)
        dialogsOnMap.setInputDialogVisible(false)
      },
    })
  // Fills the toolbar by hand with one section of two rows, one with the value 'Pump' and one with
  // no value. The buttons mix a full description with the plain name 'cancel'. Nothing happens
  // while `GLOBAL.toolBox` isn't set.
  const setUpMarks = () =>
    GLOBAL.toolBox?.setVisible(true, ConstToolType.MAP_TOOL_TAGGING_SETTING, {
      containerType: 'list',
      data: [{ title: STYLE_EDIT, data: [{ title: TOOLS_NAME, value: 'Pump' }, { title: TOOLS_REMARKS }] }],
      buttons: [
        {
          type: 'notes',
          title: 'notes',
          image: picture('check'),
          // Reads the toolbar's data at the press, not when the toolbar is opened.
          action: () => say(ToolbarDispatcher.getData()),
        },
        'cancel',
      ],
    })
  // Handed to ModifiedDialog as its confirm action, which closes the dialog through the ref.
  const keep = () => {
    say('kept')
    changed.current?.setDialogVisible(false)
  }
  // The type is set before the dialog is shown, so that it is in place when the dialog opens.
  // `getEntries` takes no argument and gives S, M and L whatever the type is.
  const chooseFromMenu = () => {
    menu.current?.setMenuType('sizes')
    menu.current?.showMenuDialog()
  }
  return (
    <View style={styles.map}>
      <OVMapView />
      <View style={styles.buttons}>
        <Button title="setInputDialogVisible" onPress={ask} />
        <Button title="setSaveMapDialogVisible" onPress={() => dialogsOnMap.setSaveMapDialogVisible(true)} />
        <Button title="TaggingInputs" onPress={() => void setUpMarks()} />
        <Button title="functionExample" onPress={() => void openByExample()} />
        <Button title="MenuAlertDialog" onPress={chooseFromMenu} />
        <Button title="LocationView" onPress={() => place.current?.setVisible(true, false)} />
        <Button title="AnalystMapRecommend" onPress={() => starts.current?.setVisible(true)} />
        <Button title="getThemeMapStartCreate" onPress={() => void openThemes()} />
        <Button title="getColorGradientType" onPress={() => void themeAction.getColorGradientType()} />
        <Button title="ModifiedDialog" onPress={() => changed.current?.setDialogVisible(true)} />
        <Button title="AIMapSuspensionDialog" onPress={() => hint.current?.setVisible(true)} />
      </View>
      <LocationView ref={place} />
      <FloorListView />
      <AIFunctionToolbar ref={slot('AIFUNCTIONTOOLBAR')} type={ChunkType.MAP_AR} />
      <AIMapSuspensionDialog ref={hint} />
      <MapNavMenu type={ChunkType.MAP_AR} initIndex={0} />
      <MapNavIcon />
      <ToolBar screen={dialogsOnMap} />
      <MapDialogs language="EN" back={() => say('back')} />
      <ModifiedDialog ref={changed} info="FieldMap?" confirmAction={keep} />
      <AnalystMapRecommend
        ref={starts}
        orientation="PORTRAIT"
        data={['Gate 1', 'Gate 2'].map((title) => ({
          title,
          subTitle: 'Harbour Road',
          // Each entry closes over its own title, so the second one says "Gate 2" before it hides
          // the panel.
          action() {
            say(title)
            starts.current?.setVisible(false)
          },
        }))}
      />
      <MenuAlertDialog
        ref={menu}
        backHide
        getEntries={() =>
          ['S', 'M', 'L'].map((key) => ({
            key,
            btnTitle: key,
            // Marks the pressed key as the selected one, for example 'M'. The action doesn't hide
            // the dialog.
            action: () => menu.current?.setSelectedMenu(key),
          }))
        }
      />
    </View>
  )
}

/** No tile has this tool, so nobody else makes it the current one. */
async function openByExample(): Promise<void> {
  // Has to come before `openMap`, so that this tool is the current one by the time its action
  // runs.
  functionExample().setModuleData()
  await functionExampleAction.openMap()
}

/** Themes of data that the map doesn't show. */
const openThemes = () => themeModule().open(ConstToolType.MAP_THEME_START_CREATE, { containerType: 'table' })

/**
 * Gives MenuList a parent whose height it can change: `changeHeight` is the state setter, so a new
 * height renders the box again. The starting height is an entry of the toolbar's own table, and
 * the `!` tells the type checker that this entry exists.
 */
function Box() {
  const [height, setHeight] = useState(ConstToolType.TOOLBAR_HEIGHT[5]!)
  // Built once, so a render caused by a new height passes MenuList the same pages and setting as
  // before, and not fresh objects with the starting values. The texts are therefore those of the
  // language at mounting.
  const [{ pages, box }] = useState(() => {
    const texts = words().Map_Main_Menu
    const pages: MenuListPage[] = [
      {
        title: texts.CLIP_LAYER,
        data: [
          { title: 'Towers', iconType: 'Select', isChecked: true },
          { title: 'Ground', iconType: 'Select', type: 'Terrain' },
        ],
      },
      {
        title: texts.CLIP,
        data: [
          { title: 'X', iconType: 'Input' },
          { title: texts.CLIP_AREA_SETTINGS_HEIGHT, iconType: 'Text' },
          { title: texts.CLIP_INNER, iconType: 'Switch' },
        ],
      },
    ]
    // Both are returned in one object so that a single initializer makes them together.
    return { pages, box: { X: 11.5, length: 20, width: 10, height: 50, clipInner: true } }
  })
  return (
    <View style={[styles.box, { height }]}>
      <MenuList
        data={pages}
        clipSetting={box}
        changeHeight={setHeight}
        dataChangeCall={async (setting) => {
          // Reports the changed setting and resolves to the same object, so the change is handed
          // back as it came.
          say(setting)
          return setting
        }}
      />
    </View>
  )
}

/**
 * `page` sets the height of 640 that `map` fills with `flex: 1`, and `overflow: 'hidden'` cuts off
 * whatever reaches past the map's edges. `box` has no height of its own; Box adds one after it in
 * the style array.
 */
const styles = StyleSheet.create({
  page: { alignSelf: 'stretch', height: 640, borderWidth: 1, borderColor: '#DBDFE5' },
  map: { flex: 1, overflow: 'hidden' },
  buttons: { position: 'absolute', top: 12, left: 12, gap: 8, alignItems: 'flex-start' },
  box: { width: '100%', borderWidth: 1, borderColor: '#DBDFE5' },
})
