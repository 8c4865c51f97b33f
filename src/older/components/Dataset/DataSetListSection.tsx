/*
 * Shows the heading of a datasource with two separate press areas. The arrow only reports to the
 * owner, who holds the folded state in `data.isShow`; the title opens a list of options, whose
 * state is kept here. So the two fold independently, and the arrow turns only when the owner hands
 * down changed data.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { PopBtnList, type PopBtnRecord } from './PopBtnList'

export interface DatasetSection {
  /**
   * Both the text of the heading and the accessible name of the arrow.
   */
  key: string
  /** Its rows are unfolded. */
  isShow?: boolean
}

export interface DataSetListSectionProps<Section extends DatasetSection> {
  data: Section
  /**
   * Without them the title can't be pressed. Should they go away while the list is open, it
   * disappears, but `rowShow` stays true and the list returns with them.
   */
  options?: readonly PopBtnRecord[]
  /** The arrow was pressed: the owner folds the rows up or out. */
  onPress?: (data: Section) => void
  /**
   * A minimum, raised to 48 if smaller, which is the height of the arrow's press area.
   */
  height?: number
}

/** A datasource above its datasets. */
export function DataSetListSection<Section extends DatasetSection>(props: DataSetListSectionProps<Section>) {
  const { data, options, height = scaleSize(80) } = props
  // Starts folded, and the owner isn't told when it changes.
  const [rowShow, setRowShow] = useState(false)
  // Up stands for unfolded rows, down for folded ones, a missing `isShow` included.
  const { icon_drop_up, icon_drop_down } = getThemeAssets().publicAssets
  return (
    <View>
      <View style={[styles.row, { minHeight: Math.max(48, height) }]}>
        <Pressable
          role="button"
          aria-label={data.key}
          aria-expanded={data.isShow ?? false}
          onPress={() => props.onPress?.(data)}
          style={({ pressed }) => [styles.arrow, pressed && styles.held]}
        >
          <Image source={data.isShow ? icon_drop_up : icon_drop_down} style={styles.icon} />
        </Pressable>
        <Pressable
          role="button"
          disabled={!options}
          aria-expanded={options && rowShow}
          onPress={() => setRowShow(!rowShow)}
          style={styles.title}
        >
          <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{data.key}</Text>
        </Pressable>
      </View>
      {rowShow && options && <PopBtnList data={options} />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', backgroundColor: look.held },
  arrow: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 28, height: 28 },
  title: { flex: 1, minHeight: 48, justifyContent: 'center' },
  text: { color: look.ink, fontWeight: '600', textAlign: 'left' },
})
