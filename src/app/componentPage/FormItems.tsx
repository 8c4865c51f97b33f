/*
 * Draws form controls and dataset rows in their states. Most are fixed by props; the section
 * header and its rows share one piece of state, and the thumbnails are set through refs after
 * mounting. Option labels and titles come from the current words.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { DatasetType } from '@/bridge/EngineBridge'
import {
  CheckBox,
  DataSetListItem,
  DataSetListSection,
  ListSeparator,
  Thumbnails,
  type ThumbnailsHandle,
  UsualInput,
  UsualTitle,
} from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

export function FormItems() {
  const { Prompt, Profile } = words()
  // One flag drives both the section header and the `hidden` prop of the rows below it. The rows
  // stay in the tree when folded; they are only told to hide.
  const [isShow, setShow] = useState(true)
  const arriving = useRef<ThumbnailsHandle>(null)
  const arrived = useRef<ThumbnailsHandle>(null)
  // Progress is set by method and not by prop, so it has to wait until the refs are filled, which
  // is after the first render. The empty dependency list makes it run once on mounting, leaving
  // one thumbnail at 40 and the other without progress.
  useEffect(() => {
    arriving.current?.updateprogress(40)
    arrived.current?.hideProgress()
  }, [])
  // Rebuilt on each render, so the keys follow the language. The second entry is there to show one
  // that can't be selected.
  const options = [{ key: Prompt.DELETE }, { key: Prompt.CANCEL, selectable: false }]
  // The free CheckBox gets no `checked` prop and reports its new state as text, such as "true".
  // The other three have fixed props and no handler.
  return (
    <>
      <Sample name="CheckBox: free, checked, disable">
        <View style={styles.row}>
          <CheckBox aria-label="free" onChange={(checked) => Toast.show(String(checked))} />
          <CheckBox aria-label="checked" checked />
          <CheckBox aria-label="disabled" disable />
          <CheckBox aria-label="disabled, checked" disable checked />
        </View>
      </Sample>
      <Sample name="UsualTitle, UsualInput, ListSeparator">
        <UsualTitle title={Profile.DATA} isRightBtn btnText={Prompt.DELETE} style={styles.wide} />
        <ListSeparator newStyle={styles.wide} />
        <UsualInput placeholder={Prompt.ENTER_NAME} />
        <View style={styles.row}>
          <Text style={styles.text}>{Profile.MAP}</Text>
          <ListSeparator mode="vertical" height={20} />
          <Text style={styles.text}>{Profile.DATA}</Text>
        </View>
      </Sample>
      <Sample name="DataSetListSection, DataSetListItem: radio, in the map, options">
        <View style={styles.wide}>
          <DataSetListSection data={{ key: 'Survey', isShow }} onPress={() => setShow(!isShow)} />
          <DataSetListItem data={{ name: 'Hydrants', type: DatasetType.POINT }} hidden={!isShow} radio />
          <DataSetListItem
            data={{ name: 'Roads', type: DatasetType.LINE, isAdd: true }}
            hidden={!isShow}
            subTitle={Profile.MAP}
          />
          <DataSetListItem
            data={{ name: 'Parcels', type: DatasetType.REGION }}
            hidden={!isShow}
            options={options}
          />
        </View>
      </Sample>
      <Sample name="Thumbnails: arriving, arrived">
        <View style={styles.tiles}>
          <Thumbnails ref={arriving} title="Harbour" />
          <Thumbnails ref={arrived} title="Old town and castle hill, second survey" />
        </View>
      </Sample>
    </>
  )
}

/**
 * The negative margin lets the tile row reach 12 beyond its parent's content on either side.
 * `wide` stretches an element even where its parent aligns children otherwise.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, alignItems: 'center' },
  tiles: { flexDirection: 'row', marginHorizontal: -12 },
  wide: { alignSelf: 'stretch' },
  text: { color: look.ink },
})
