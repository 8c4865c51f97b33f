/*
 * Lists the layers of a selection in a drawer over the page, each with the number of its selected
 * objects. The parent owns both the current index and the visibility; a press on a row or on the
 * dimmed area only calls back. The drawer stays mounted while hidden, so that it can glide both
 * ways, and is then inert and takes no input.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getLayerWhiteIconByType } from '@/assets'
import { glide } from '@/components/glide'
import { layerIcon } from '@/components/layerIcon'
import { listbox } from '@/components/listbox'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { layerTitle } from '@/screens/map/layerTitle'
import type { SelectedObjects } from '@/store'
import { color, zIndexLevel } from '@/styles'

export interface DrawerBarProps {
  /**
   * Layer names serve as the keys of the rows, so they have to differ within one selection.
   */
  data: readonly SelectedObjects[]
  /**
   * A position in `data`, not an id of a layer.
   */
  index: number
  visible: boolean
  /**
   * Also called for the row that is current already. The drawer doesn't close by itself
   * afterwards.
   */
  onChange(index: number): void
  onClose(): void
}

/** Slides in from the side with the layers of a selection. */
export function DrawerBar({ data, index, visible, onChange, onClose }: DrawerBarProps) {
  // The back key closes the drawer only while it is visible.
  useBackKey(visible, onClose)
  return (
    <View
      inert={!visible}
      style={[
        styles.layer,
        glide('opacity', 'visibility'),
        { opacity: visible ? 1 : 0, visibility: visible ? 'visible' : 'hidden' },
      ]}
    >
      <Pressable tabIndex={-1} aria-hidden onPress={onClose} style={styles.dim} />
      <View style={[styles.drawer, glide('transform'), { transform: [{ translateX: visible ? 0 : -300 }] }]}>
        <ScrollView role={listbox} aria-label={words().Map_Label.LAYER}>
          {data.map(({ layerInfo, ids }, place) => {
            // The fallback of -1 lets a layer without a type still go through the icon lookup.
            const { name = '', type = -1 } = layerInfo
            const isCurrent = place === index
            return (
              <ListRow
                key={name}
                role="option"
                aria-selected={isCurrent}
                onPress={() => onChange(place)}
                style={isCurrent && styles.current}
              >
                <Image
                  source={isCurrent ? getLayerWhiteIconByType(type) : layerIcon(type)}
                  style={styles.icon}
                />
                <Text numberOfLines={2} style={[styles.name, isCurrent && styles.currentName]}>
                  {layerTitle(layerInfo)}
                </Text>
                <Text style={[styles.count, isCurrent && styles.currentName]}>{ids.length}</Text>
              </ListRow>
            )
          })}
        </ScrollView>
      </View>
    </View>
  )
}

/**
 * The width of 300 belongs to the shift of -300 above: a wider drawer would still show at the edge
 * when closed. On narrow screens 85% makes it smaller, and the shift still hides it.
 */
const styles = StyleSheet.create({
  layer: { position: 'absolute', inset: 0, zIndex: zIndexLevel.FOUR },
  dim: { position: 'absolute', inset: 0, backgroundColor: color.modalBgColor ?? 'rgba(0, 0, 0, 0.5)' },
  drawer: { width: 300, maxWidth: '85%', height: '100%', paddingVertical: 8, backgroundColor: look.surface },
  current: { backgroundColor: color.accent },
  icon: { width: 28, height: 28 },
  name: { flex: 1, fontSize: letters(17), color: look.ink, textAlign: 'left' },
  count: { fontSize: letters(15), color: look.quiet },
  currentName: { color: color.item_text_selected },
})
