import type { ReactNode } from 'react'
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  Pressable,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { whyNot } from '@/components/whyNot'
import { words } from '@/language'
import { size } from '@/styles'

export interface MineItemProps {
  image: ImageSourcePropType
  text: string
  /** Under the text. */
  children?: ReactNode
  /** Given while it can't be opened: the row is dim, and a tap says this. */
  whyNot?: string
  showRight?: boolean
  showCheck?: boolean
  checked?: boolean
  onPress?: () => void
  onPressMore?: (event: GestureResponderEvent) => void
  onPressCheck?: () => void
}

/** A row of the user's data. While it can be ticked, a tap anywhere ticks it. */
export function MineItem({
  image,
  text,
  showCheck,
  checked = false,
  whyNot: reason,
  ...props
}: MineItemProps) {
  const { icon_check, icon_uncheck, icon_more_v } = getPublicAssets().common
  return (
    <View style={styles.row}>
      <Pressable
        role={showCheck ? 'checkbox' : 'button'}
        aria-label={text}
        aria-checked={showCheck ? checked : undefined}
        onPress={showCheck ? props.onPressCheck : props.onPress}
        {...(reason !== undefined && whyNot(reason))}
        style={({ pressed }) => [styles.main, pressed && styles.held, reason !== undefined && styles.dim]}
      >
        {showCheck && <Image source={checked ? icon_check : icon_uncheck} style={styles.check} />}
        <Image source={image} style={styles.image} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>
            {text}
          </Text>
          {props.children}
        </View>
      </Pressable>
      {(props.showRight ?? true) && !showCheck && (
        <Pressable
          role="button"
          aria-label={`${words().Application.MENU}: ${text}`}
          onPress={props.onPressMore}
          style={({ pressed }) => [styles.more, pressed && styles.held]}
        >
          <Image source={icon_more_v} style={styles.check} />
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: look.line },
  main: {
    flex: 1,
    minHeight: 64,
    minWidth: 0,
    gap: 14,
    paddingVertical: 8,
    paddingLeft: 16,
    flexDirection: 'row',
    alignItems: 'center',
    outlineOffset: -3,
  },
  dim: { opacity: 0.5 },
  held: { backgroundColor: look.held },
  check: { width: 24, height: 24 },
  image: { width: 36, height: 36 },
  words: { flex: 1, minWidth: 0, gap: 4 },
  text: { color: look.ink, textAlign: 'left' },
  more: { width: 56, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
})
