/*
 * Shows one dataset as a pressable row with its icon, its name and, where asked for, a radio mark.
 * A press takes one of two paths: with options it folds a list of buttons in or out, without them
 * it inverts the selection and reports the row to the owner. The owner can also set the selection
 * through the ref. The state lives in each row, so selecting one doesn't clear another.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getLayerIconByType, getLayerWhiteIconByType, getPublicAssets } from '@/assets'
import { isDark, look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { PopBtnList, type PopBtnRecord } from './PopBtnList'

export interface DatasetRow {
  name: string
  type: number
  /** The open map holds it already. */
  isAdd?: boolean
  /**
   * These win over the `options` of the component, even as an empty list, since only null and
   * undefined fall through.
   */
  option?: readonly PopBtnRecord[]
}

export interface DataSetListItemHandle<Row extends DatasetRow = DatasetRow> {
  /** Null inverts. */
  setSelected(selected: boolean | null, callback?: (data: Row) => void): void
}

export interface DataSetListItemProps<Row extends DatasetRow> {
  ref?: Ref<DataSetListItemHandle<Row>>
  data: Row
  /** The section is folded up. */
  hidden?: boolean
  /**
   * Without it the selection is still kept, but nothing in the row shows it.
   */
  radio?: boolean
  /** Shown when the map holds the dataset. */
  subTitle?: string
  /** What can be done with it; a tap then opens these in place of selecting. */
  options?: readonly PopBtnRecord[]
  onPress?: (data: Row) => void
  /**
   * A minimum, raised to 48 if smaller.
   */
  height?: number
}

/** A dataset below its datasource. */
export function DataSetListItem<Row extends DatasetRow>(props: DataSetListItemProps<Row>) {
  const { data, hidden = true, radio = false, height = scaleSize(80) } = props
  const options = data.option ?? props.options
  const [selected, setSelected] = useState(false)
  const [rowShow, setRowShow] = useState(false)

  // Null becomes the opposite of the state in the present render; true and false are taken as they
  // are. The callback gets the row, not the new state, and runs before the change is drawn.
  function select(next: boolean | null, callback?: (data: Row) => void) {
    setSelected(next ?? !selected)
    callback?.(data)
  }
  // Stands before the early return, because hooks must run in the same order on each render, and
  // so that a folded row still answers its ref.
  useImperativeHandle(props.ref, () => ({ setSelected: select }))
  // Only the drawing stops. The component stays mounted, so its selection and its opened options
  // outlast the folding. A row is hidden unless `hidden` is given as false.
  if (hidden) return <View />

  function press() {
    // An empty list counts as options too: such a row unfolds and isn't selected by a tap.
    if (options) setRowShow(!rowShow)
    else select(null, props.onPress)
  }
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common
  return (
    <View>
      <Pressable
        role={radio ? 'radio' : 'button'}
        aria-label={data.name}
        aria-checked={radio ? selected : undefined}
        aria-expanded={options ? rowShow : undefined}
        disabled={data.isAdd}
        onPress={press}
        style={({ pressed }) => [styles.row, { minHeight: Math.max(48, height) }, pressed && styles.held]}
      >
        {radio && (
          <Image
            source={selected ? icon_radio_selected : icon_radio_unselected}
            style={[styles.icon, isDark && !selected && styles.onDark]}
          />
        )}
        <Image
          source={(isDark ? getLayerWhiteIconByType : getLayerIconByType)(data.type)}
          style={styles.icon}
        />
        <Text numberOfLines={1} style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>
          {data.name}
        </Text>
        {data.isAdd && props.subTitle && (
          <Text style={[styles.note, { fontSize: size.fontSize.fontSizeSm }]}>{props.subTitle}</Text>
        )}
      </Pressable>
      {rowShow && <PopBtnList data={options} />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, gap: 12, flexDirection: 'row', alignItems: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 28, height: 28 },
  onDark: { tintColor: look.ink },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
  note: { color: look.quiet },
})
