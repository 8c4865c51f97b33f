/*
 * Shows the pickers and list menus, fed from one table of scales and one small tree of style
 * entries. scaleItems turns the table into new objects on each call, so samples can change their
 * items without touching one another's. The inline pickers report straight to say, whereas
 * PopSwitchList is opened through a ref and MenuDialog sits in a Modal governed by state.
 */
import { useRef, useState } from 'react'
import { Modal, StyleSheet, View } from 'react-native'
import {
  Button,
  FingerMenu,
  MenuDialog,
  MultiPicker,
  Picker,
  type PopModalHandle,
  SinglePicker,
} from '@/components'
import { words } from '@/language'
import { PopSwitchList } from '@/screens/analysis/components'
import { Sample } from './Sample'
import { say } from './say'

const scales = [500, 1000, 2500, 5000, 10000, 25000, 50000, 100000, 250000]
/**
 * The locale is fixed to 'en' because the samples below name their preselected entries by the
 * formatted text: 50000 becomes "1 : 50,000", which is the initialKey of SinglePicker. With the
 * locale of the device the separator could differ and the key would match no entry.
 */
const scaleItems = () => scales.map((scale) => ({ key: `1 : ${scale.toLocaleString('en')}`, scale }))

export function Pickers() {
  const { Map_Layer, Map_Main_Menu } = words()
  // The picker writes the choices into these.
  const [ranges] = useState(() => [
    { key: Map_Layer.LAYERS_MINIMUM, children: scaleItems() },
    { key: Map_Layer.LAYERS_MAXIMUM, children: scaleItems() },
  ])
  const [isOpen, setOpen] = useState(false)
  const switching = useRef<Pick<PopModalHandle, 'setVisible'>>(null)
  const parts = [Map_Main_Menu.FILL, Map_Main_Menu.BORDER, Map_Main_Menu.LINE].map((key) => ({
    key,
    children: [Map_Main_Menu.STYLE_BRIGHTNESS, Map_Main_Menu.SATURATION].map((key) => ({ key })),
  }))
  return (
    <>
      <Sample name="Picker">
        <View style={styles.place}>
          <Picker popData={parts} viewableItems={3} confirm={say} cancel={() => say('cancel')} />
        </View>
      </Sample>
      <Sample name="MultiPicker">
        <View style={styles.place}>
          <MultiPicker popData={ranges} viewableItems={3} confirm={say} onRightSelect={say} />
        </View>
      </Sample>
      <Sample name="SinglePicker">
        <View style={styles.place}>
          <SinglePicker popData={scaleItems()} initialKey="1 : 50,000" viewableItems={3} confirm={say} />
        </View>
      </Sample>
      <Sample name="PopSwitchList">
        <Button title="PopSwitchList" onPress={() => switching.current?.setVisible(true)} />
        <PopSwitchList
          ref={switching}
          data={[scaleItems().map(({ key }) => ({ key })), parts]}
          currentPopDatas={[{ key: '1 : 2,500' }]}
          confirm={(chosen) => {
            // An entry of chosen may be missing; its key is then undefined, which JSON shows as
            // null in the array. The list is closed here, by the owner, after the report.
            say(chosen.map((item) => item?.key))
            switching.current?.setVisible(false)
          }}
        />
      </Sample>
      <Sample name="MenuDialog: drag it">
        <Button title="MenuDialog" onPress={() => setOpen(true)} />
        <Modal transparent visible={isOpen}>
          <View style={styles.map}>
            <MenuDialog
              autoSelect
              selectKey="5000"
              data={scaleItems().map((item) => ({ ...item, selectKey: String(item.scale) }))}
              onSelect={say}
            />
            <Button title="Close" onPress={() => setOpen(false)} />
          </View>
        </Modal>
      </Sample>
      <Sample name="FingerMenu">
        <View style={styles.place}>
          <FingerMenu data={scaleItems()} onSelect={say} />
        </View>
      </Sample>
    </>
  )
}

const styles = StyleSheet.create({
  place: { width: '100%', borderWidth: 1, borderColor: '#DBDFE5' },
  map: { flex: 1, alignItems: 'flex-start', backgroundColor: '#9CB8A0' },
})
