import type { MouseEvent } from 'react'
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { color, size } from '@/styles'
import { shownName } from '@/utils/shownName'
import { Badge } from './Badge'

export interface PersonRowProps {
  name: string
  /** In place of the first letter of the name. */
  icon?: ImageSourcePropType
  /** One line under the name. */
  note?: string
  /** At the right end of the name's line. */
  time?: string
  hasUnread?: boolean
  /** Given where several can be chosen. */
  isChosen?: boolean
  /** Dim, and a tap does nothing. */
  isOff?: boolean
  onPress?: () => void
  /** Told the place of the finger. The menu key of a keyboard does it, too. */
  onLongPress?: (place: { x: number; y: number }) => void
}

/** A person, a group or a conversation in a list. */
export function PersonRow({ icon, note, time, isChosen, isOff = false, ...props }: PersonRowProps) {
  const name = shownName(props.name)
  const { onPress, onLongPress } = props
  const { icon_check, icon_uncheck } = getPublicAssets().common
  const canChoose = isChosen !== undefined
  const { fontSizeLg, fontSizeSm } = size.fontSize

  const held = ({ nativeEvent: { pageX: x, pageY: y } }: GestureResponderEvent) => onLongPress?.({ x, y })
  function openMenu(event: MouseEvent<HTMLElement>) {
    if (!onLongPress) return
    event.preventDefault()
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect()
    // Without a finger or a mouse it comes from a key.
    const isAtPoint = event.clientX > 0 || event.clientY > 0
    onLongPress(
      isAtPoint ? { x: event.clientX, y: event.clientY } : { x: left + width / 2, y: top + height / 2 },
    )
  }
  return (
    <div onContextMenu={openMenu}>
      <ListRow
        role={canChoose ? 'checkbox' : undefined}
        aria-label={name}
        aria-description={[note, time].filter(Boolean).join(', ')}
        aria-checked={isChosen}
        disabled={isOff}
        onPress={onPress}
        onLongPress={onLongPress && held}
        style={[styles.row, isOff && styles.off]}
      >
        {icon ? <Image source={icon} style={styles.icon} /> : <Badge name={name} />}
        <View style={styles.words}>
          <View style={styles.line}>
            <Text
              numberOfLines={1}
              style={[styles.name, { fontSize: fontSizeLg }, props.hasUnread && styles.bold]}
            >
              {name}
            </Text>
            {Boolean(time) && <Text style={[styles.time, { fontSize: fontSizeSm }]}>{time}</Text>}
          </View>
          {Boolean(note) && (
            <View style={styles.line}>
              <Text numberOfLines={1} style={[styles.note, { fontSize: fontSizeSm }]}>
                {note}
              </Text>
              {props.hasUnread && <View style={styles.dot} />}
            </View>
          )}
        </View>
        {props.hasUnread && !note && <View style={styles.dot} />}
        {canChoose && <Image source={isChosen ? icon_check : icon_uncheck} style={styles.check} />}
      </ListRow>
    </div>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: 64, paddingVertical: 8 },
  off: { opacity: 0.3 },
  icon: { width: 40, height: 40 },
  words: { flex: 1, minWidth: 0, gap: 3 },
  line: { gap: 10, flexDirection: 'row', alignItems: 'center' },
  name: { flexGrow: 1, flexShrink: 1, color: look.ink, textAlign: 'left' },
  bold: { fontWeight: '700' },
  note: { flex: 1, color: look.quiet, textAlign: 'left' },
  time: { flexShrink: 0, color: look.quiet, fontVariant: ['tabular-nums'] },
  dot: { width: 12, height: 12, borderRadius: 6, backgroundColor: color.red },
  check: { width: 26, height: 26 },
})
