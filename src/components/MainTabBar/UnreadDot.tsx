/*
 * Looks through the current user's conversations in the store and draws a dot if at least one has
 * unread messages.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { type Conversations, useStore } from '@/store'
import { color } from '@/styles'

/** A red dot while the current user has messages that weren't read. */
export function UnreadDot({ style }: { style?: StyleProp<ViewStyle> }) {
  const hasUnread = useStore(({ user, chat }) => {
    // Conversations are kept by user id as a string. A user without any has no entry, which counts
    // as nothing unread.
    const talks = chat[String(user.currentUser.userId)] as Conversations | undefined
    return Object.values(talks ?? {}).some(({ unReadMsg }) => unReadMsg > 0)
  })
  if (!hasUnread) return null
  return <View role="img" aria-label={words().Friends.NEW_MESSAGE} style={[styles.dot, style]} />
}

const styles = StyleSheet.create({
  dot: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 15,
    height: 15,
    borderRadius: 8,
    backgroundColor: color.red1,
  },
})
