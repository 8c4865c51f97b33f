/*
 * Draws the parts of the user's data pages on the app's shared store, with a few records made up
 * here. The logos are dispatched before the header first renders, and panels are opened through
 * refs. The list page reads and deletes from an array in this module. For base maps, a button puts
 * a record in the store, BaseMapNames reads the names back, and LoadServer is given the same
 * record as its item.
 */
import { useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { EngineType } from '@/bridge/EngineBridge'
import { Button, ImageTextItem, type PopViewHandle } from '@/components'
import { look } from '@/components/look'
import type { BaseMap } from '@/constants/ConstOnline'
import { words } from '@/language'
import { LoadServer } from '@/screens/mine/baseMaps/LoadServer'
import { MineItem } from '@/screens/mine/list/MineItem'
import { types } from '@/screens/mine/list/MyData'
import { MyDataPage, type MyDataPageHandle } from '@/screens/mine/list/MyDataPage'
import { MineHeader } from '@/screens/mine/MineHeader'
import { ShareModal } from '@/screens/mine/sharing/ShareModal'
import { ArithmeticModeList } from '@/screens/registration/ArithmeticModeList'
import { accountBaseMaps, persistor, StoreProvider, setBaseMap, setModules, store, useStore } from '@/store'
import { Sample } from './Sample'
import { SamplePage } from './SamplePage'
import { say } from './say'

/**
 * One object serves both the setBaseMap button and LoadServer, so the entry in the store and the
 * item to be replaced start out with the same content.
 */
const former: BaseMap = {
  type: 'Datasource',
  DSParams: { server: 'https://example.org/wmts', engineType: EngineType.OGC, alias: 'Old town' },
  layerIndex: 0,
  mapName: 'Old town',
}
const logo = picture('scene:icon_map_collection').uri
/**
 * Lives outside the component so that each render passes the same object, and a tick written into
 * it isn't lost when Data renders again.
 */
const kept = { name: 'Valves.sym', checked: false }
/**
 * Reassigned when a record is deleted. As it belongs to the module and not to a component, deleted
 * names stay away when the section is closed and opened again, until the page is reloaded.
 */
let symbols = ['Trees.sym', 'Pipes.lsl', 'Parks.bru'].map((name) => ({ name }))

/** What the pages of the user's data are made of, as pages that are yet to come use it. */
export function Data() {
  const { mine } = getThemeAssets()
  // Both handles are null until their panels have mounted, hence the optional calls in the
  // buttons.
  const share = useRef<PopViewHandle>(null)
  const modes = useRef<PopViewHandle>(null)
  // The state initializer is used for its timing: it runs in the first render, before MineHeader
  // renders, so the header finds the logos at once. An effect would run only after the first
  // drawing. The state itself is undefined and isn't read.
  useState(() => void store.dispatch(setModules({ logo1: logo, logo3: logo })))
  return (
    <StoreProvider store={store} persistor={persistor}>
      <Sample name="MineHeader with the logos of a build">
        <View style={styles.wide}>
          <MineHeader />
        </View>
      </Sample>
      <Sample name="ImageTextItem; a MineItem that ticks its record itself">
        <View style={styles.wide}>
          <ImageTextItem
            image={mine.my_map}
            text="Harbour"
            renderLeft={() => <Text style={styles.side}>1</Text>}
            renderRight={({ text }) => <Text style={styles.side}>{text?.length}</Text>}
            renderBottomText={() => <Text style={styles.below}>12.5 MB</Text>}
            onPress={() => say('Harbour')}
          />
          <MineItem item={kept} image={mine.my_symbol} text="Valves" showCheck onPressCheck={say} />
        </View>
      </Sample>
      <Sample name="ShareModal, ArithmeticModeList">
        <Button title="ShareModal" onPress={() => share.current?.setVisible(true)} />
        <ShareModal
          ref={share}
          showCancel={false}
          actionOfFriend={() => {
            // The action hides the panel itself, through the same ref that opened it, and then
            // reports.
            share.current?.setVisible(false)
            say('actionOfFriend')
          }}
        />
        <Button title="ArithmeticModeList" onPress={() => modes.current?.setVisible(true)} />
        <ArithmeticModeList panel={modes} onChoose={say} />
      </Sample>
      <Sample name="MyDataPage with menus and ticks of its own">
        <SamplePage low>
          <OwnList />
        </SamplePage>
      </Sample>
      <Sample name="LoadServer in place of another">
        <Button title="setBaseMap" onPress={() => void store.dispatch(setBaseMap({ baseMaps: [former] }))} />
        <BaseMapNames />
        <SamplePage>
          <LoadServer item={former} />
        </SamplePage>
      </Sample>
    </StoreProvider>
  )
}

/**
 * `getData` reads `symbols` at the time of the call, so a read after a deletion gives what is
 * left: without Pipes.lsl, that is Trees.sym and Parks.bru. Trees.sym is refused a tick by
 * `isShowCheck`, and `exportData` reports false without doing anything.
 */
function OwnList() {
  const page = useRef<MyDataPageHandle>(null)
  return (
    <MyDataPage
      ref={page}
      type={types.color}
      title={words().Profile.SYMBOL}
      getData={async () => [{ title: 'own', data: symbols, isShowItem: true }]}
      deleteData={async ({ item }) => {
        // Compares by identity, so `item` has to be the very object that `getData` handed out; an
        // equal copy would remove nothing. A new array is made, and the one given out earlier
        // stays as it was.
        symbols = symbols.filter((each) => each !== item)
        return true
      }}
      exportData={async () => false}
      isShowCheck={({ item }) => item.name !== 'Trees.sym'}
      getPagePopupData={() => [
        {
          title: '_getSelectedList',
          // The selection is asked for at the press, not when the menu is built. Without a mounted
          // page the whole chain yields undefined.
          action: () => say(page.current?._getSelectedList().map(({ item }) => item.name)),
        },
        { title: '_batchDelete', action: () => void page.current?._batchDelete() },
      ]}
      getItemPopupData={({ item }) => [{ title: 'getItemPopupData', action: () => say(item.name) }]}
    />
  )
}

/**
 * Reads through `useStore`, so a press on setBaseMap shows here as "Old town". The status role
 * lets screen readers announce the change.
 */
const BaseMapNames = () => (
  <Text role="status" style={styles.below}>
    {useStore(accountBaseMaps)
      .map(({ mapName }) => mapName)
      .join(', ')}
  </Text>
)

const styles = StyleSheet.create({
  wide: { width: '100%' },
  side: { padding: 16, color: look.ink },
  below: { color: look.quiet },
})
