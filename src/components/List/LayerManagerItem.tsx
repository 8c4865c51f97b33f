/*
 * Draws one row of a layer list: an optional fold arrow, the visibility switch, the picture of the
 * layer's kind, its name and a menu button. The row keeps no state; what it shows comes from its
 * props, and each press goes to a callback, so the owner must pass changed props back. Selection
 * and the dark theme together decide which set of icons is used. The name is sized by the width of
 * its own box, and a long press on it reports a place in the window.
 */
import { useRef } from 'react'
import {
  Image,
  type ImageSourcePropType,
  Pressable,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import type { LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { color, size } from '@/styles'
import { MTBtn } from '../Button/MTBtn'
import { breakable } from '../breakable'
import { iconOfLayer } from '../layerIcon'
import { isDark, look } from '../look'
import { ListRow } from '../Row/ListRow'
import { widestWord } from '../widestWord'

export interface LayerManagerItemProps {
  /**
   * Only the name and visibility are required, so an entry without a full layer record can be
   * shown as well.
   */
  layer: Pick<LayerRecord, 'name' | 'isVisible'> & Partial<LayerRecord>
  /** How it is called for its user. */
  title?: string
  /** In place of the picture of its kind: dark, and white on a dark ground. */
  images?: readonly [ImageSourcePropType, ImageSourcePropType]
  /** The current layer. */
  isSelected: boolean
  /** How deep it lies in groups. */
  depth?: number
  /** Only of a group. */
  isOpen?: boolean
  /**
   * Used only when `isOpen` is given, as the arrow isn't drawn otherwise.
   */
  onArrowPress?(): void
  /** Missing where it can't be hidden. */
  setLayerVisible?(visible: boolean): void
  /**
   * A tap on the name, not on the buttons beside it.
   */
  onAllPress(): void
  /** A tap on the picture of its kind. */
  onPress?(): void
  onToolPress(): void
  /** Where the finger rests on the row. */
  onLongPress?(place: { x: number; y: number }): void
}

/**
 * Matches the empty place after an "@", so splitting loses no character: "Roads@City" gives
 * "Roads@" and "City".
 */
const afterSign = /(?<=@)/

/** Beside a map on a phone, the longest word may want smaller letters to stay whole. */
function lettersFor(title: string): number {
  // The share of the box's width that one unit of the widest word may take: a width of 5 gives
  // 20cqw, which is 40px in a box of 200, before the limits below. The lower bound of 1 prevents a
  // division by zero for an empty title.
  const share = 100 / Math.max(1, widestWord(title.split(afterSign)))
  // The style type wants a number, but the browser has to work out this CSS text, hence the cast.
  return `clamp(12px, ${share}cqw, ${size.fontSize.fontSizeLg}px)` as unknown as number
}

/** A layer: whether it shows, what it is, and the way to its menu. */
export function LayerManagerItem(props: LayerManagerItemProps) {
  const { layer, title = layer.caption ?? layer.name, isSelected, depth = 0, isOpen } = props
  const { isVisible } = layer
  const { Map_Layer, Application } = words()
  // `more` collects the remaining common icons; the menu button takes its two from there.
  const { icon_select, icon_none, icon_highlight_select, icon_highlight_none, ...more } =
    getPublicAssets().common
  const arrows = getThemeAssets().publicAssets
  const isLight = isSelected || isDark
  // Each pair is ordered hidden, then visible, and is indexed by `isVisible` below.
  const eye = isSelected
    ? [icon_highlight_none, icon_highlight_select]
    : [isDark ? icon_highlight_none : icon_none, icon_select]
  const row = useRef<View>(null)
  // Shared by the long press and the ContextMenu key, which has no finger position; so the place
  // is measured from the row: its top, a third of the way along. A row at x 0 and 300 wide gives x
  // 100.
  function hold() {
    row.current?.measureInWindow((x, y, width) => props.onLongPress?.({ x: x + width / 3, y }))
  }
  // Either picture of `images` may be absent; the icon for the layer's kind then stands in.
  const picture = (
    <Image source={props.images?.[isLight ? 1 : 0] ?? iconOfLayer(layer, isLight)} style={styles.icon} />
  )
  // Each level of depth indents by 28, so depth 2 starts at 60.
  return (
    <ListRow
      ref={row}
      role="listitem"
      style={[styles.row, { paddingLeft: 4 + depth * 28 }, isSelected && styles.selected]}
    >
      {isOpen !== undefined && (
        <MTBtn
          aria-label={`${Application.FOLD} ${title}`}
          image={isOpen ? arrows.list_section_spread : arrows.list_section_packup}
          onPress={props.onArrowPress}
          style={styles.arrow}
          imageStyle={styles.icon}
        />
      )}
      <Pressable
        role="switch"
        aria-checked={isVisible}
        aria-label={`${Map_Layer.VISIBLE} ${title}`}
        disabled={!props.setLayerVisible}
        onPress={() => props.setLayerVisible?.(!isVisible)}
        style={({ pressed }) => [
          styles.button,
          pressed && styles.held,
          !props.setLayerVisible && styles.withoutEye,
        ]}
      >
        <Image source={eye[isVisible ? 1 : 0]} style={styles.icon} />
      </Pressable>
      {props.onPress ? (
        <Pressable
          role="button"
          aria-label={`${Map_Layer.LAYERS_LAYER_STYLE} ${title}`}
          onPress={props.onPress}
          style={({ pressed }) => [styles.button, pressed && styles.held]}
        >
          {picture}
        </Pressable>
      ) : (
        <View style={styles.button}>{picture}</View>
      )}
      <Pressable
        role="button"
        aria-pressed={isSelected}
        onPress={props.onAllPress}
        onLongPress={props.onLongPress && hold}
        onKeyDown={({ key }) => key === 'ContextMenu' && props.onLongPress && hold()}
        style={({ pressed }) => [styles.name, pressed && styles.held]}
      >
        <Text
          numberOfLines={3}
          style={[styles.caption, { fontSize: lettersFor(title) }, isSelected && styles.white]}
        >
          {breakable(title, afterSign)}
        </Text>
      </Pressable>
      <MTBtn
        aria-label={`${Application.MENU} ${title}`}
        image={isLight ? more.icon_highlight_more_v : more.icon_more_v}
        onPress={props.onToolPress}
        style={styles.button}
        imageStyle={styles.icon}
      />
    </ListRow>
  )
}

/**
 * `withoutEye` hides the switch but keeps its space, so pictures and names stay aligned with rows
 * that have one. `containerType` is what the cqw unit in `lettersFor` refers to; without it the
 * letters would follow some other width.
 */
const styles = StyleSheet.create({
  row: { gap: 0, paddingVertical: 0, paddingRight: 4 },
  selected: { backgroundColor: color.accent },
  arrow: { width: 36, height: 48 },
  button: { width: 46, height: 48, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.5 },
  withoutEye: { visibility: 'hidden' },
  icon: { width: 26, height: 26 },
  name: {
    flex: 1,
    minHeight: 52,
    paddingHorizontal: 6,
    justifyContent: 'center',
    userSelect: 'none',
    // The letters of the name are measured by it.
    containerType: 'inline-size',
  } as ViewStyle,
  caption: { color: look.ink, textAlign: 'left' },
  white: { color: color.item_text_selected },
})
