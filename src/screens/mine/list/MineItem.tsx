/*
 * Draws one row of a data list, with its image, its name and either a menu button or a checkbox.
 * `showCheck` switches between the two, and with it what a tap does: it opens the item or ticks
 * it. The tick is held either by the owner, through `checked`, or on the item object, which the
 * row then changes itself.
 */
import { type ReactNode, useState } from 'react'
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { ImageTextItem } from '@/components'
import { look } from '@/components/look'
import { whyNot } from '@/components/whyNot'
import { words } from '@/language'
import { size } from '@/styles'

/**
 * The row writes to this field, so the object handed in has to be mutable and stay the same
 * between renders to keep its tick.
 */
interface Tickable {
  checked?: boolean
}

export interface MineItemProps<Item extends Tickable> {
  /** Handed to every callback. The row ticks it itself, unless its owner says with `checked` what is ticked. */
  item?: Item
  image: ImageSourcePropType
  text: string
  /** Stands out in the text wherever it occurs. */
  marked?: string
  /** Under the text. */
  children?: ReactNode
  /**
   * Goes before `children`, which are shown only when this gives null or undefined.
   */
  renderExtra?: (props: MineItemProps<Item>) => ReactNode
  /** Given while it can't be opened: the row is dim, and a tap says this. */
  whyNot?: string
  /**
   * Shown by default, but never together with the checkbox.
   */
  showRight?: boolean
  showCheck?: boolean
  /**
   * Only an explicit false hides the line.
   */
  showSeperator?: boolean
  /**
   * When given, even as false, it wins over the item's own tick, and the row leaves the item
   * alone.
   */
  checked?: boolean
  onPress?: (item?: Item) => void
  onPressMore?: (event: GestureResponderEvent, item?: Item) => void
  /**
   * Called after the tick, so an item that the row ticks itself already has its new state.
   */
  onPressCheck?: (item?: Item) => void
  contentStyle?: StyleProp<ViewStyle>
  imageStyle?: StyleProp<ImageStyle>
  textStyle?: StyleProp<TextStyle>
}

/** A row of the user's data. While it can be ticked, a tap anywhere ticks it. */
export function MineItem<Item extends Tickable>(props: MineItemProps<Item>) {
  const { item, image, text, marked, showCheck = false, showRight = true, whyNot: reason } = props
  // React doesn't notice a change inside `item`. A fresh object is never equal to the last one, so
  // setting it forces the render.
  const [, redraw] = useState({})
  const { icon_check, icon_uncheck, icon_more_v } = getPublicAssets().common
  const isChecked = props.checked ?? item?.checked ?? false
  function tick() {
    if (item && props.checked === undefined) {
      item.checked = !item.checked
      redraw({})
    }
    props.onPressCheck?.(item)
  }
  // While rows can be ticked, `onPress` isn't called at all.
  const press = showCheck ? tick : () => props.onPress?.(item)
  // What `whyNot` returns is spread after `onPress`, so it takes precedence for a row that can't
  // be opened. The inner checkbox is hidden from screen readers and the tab order because the row
  // already has that role.
  return (
    <ImageTextItem
      image={image}
      imageStyle={[reason !== undefined && styles.dim, props.imageStyle]}
      text={text}
      touch={{
        role: showCheck ? 'checkbox' : 'button',
        'aria-checked': showCheck ? isChecked : undefined,
        onPress: press,
        ...(reason !== undefined && whyNot(reason)),
      }}
      contentStyle={props.contentStyle}
      seperatorStyle={props.showSeperator === false && styles.none}
      renderLeft={
        showCheck
          ? () => (
              <Pressable tabIndex={-1} aria-hidden onPress={tick} style={styles.tick}>
                <Image source={isChecked ? icon_check : icon_uncheck} style={styles.icon} />
              </Pressable>
            )
          : undefined
      }
      renderUpperText={() => (
        <Text
          numberOfLines={2}
          style={[
            styles.text,
            { fontSize: size.fontSize.fontSizeLg },
            reason !== undefined && styles.dim,
            props.textStyle,
          ]}
        >
          {marked ? withMarks(text, marked) : text}
        </Text>
      )}
      renderBottomText={() => props.renderExtra?.(props) ?? props.children}
      renderRight={() =>
        showRight &&
        !showCheck && (
          <Pressable
            role="button"
            aria-label={`${words().Application.MENU}: ${text}`}
            onPress={(event) => props.onPressMore?.(event, item)}
            style={({ pressed }) => [styles.more, pressed && styles.held]}
          >
            <Image source={icon_more_v} style={styles.icon} />
          </Pressable>
        )
      }
    />
  )
}

/**
 * Puts the marked text back between the parts that `split` leaves, so before every part but the
 * first: "Moor Road" with "oo" becomes "M", a marked "oo" and "r Road". Case matters. An empty
 * `marked` would split between all letters, but the row doesn't call this then.
 */
const withMarks = (text: string, marked: string) =>
  text.split(marked).flatMap((part, place) => [
    place > 0 && (
      <Text key={place} style={styles.marked}>
        {marked}
      </Text>
    ),
    part,
  ])

const styles = StyleSheet.create({
  dim: { opacity: 0.5 },
  none: { display: 'none' },
  held: { backgroundColor: look.held },
  tick: { paddingStart: 16, paddingEnd: 14, justifyContent: 'center' },
  icon: { width: 24, height: 24 },
  text: { color: look.ink, textAlign: 'left' },
  /** The same in both themes: as a marker leaves it. */
  marked: { color: '#1b1b1b', backgroundColor: '#ffd75e' },
  more: { width: 56, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
})
