import { Image, Modal, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { arrowKeys } from '@/components/arrowKeys'
import { covered } from '@/components/covered'
import { wantsCalm } from '@/components/glide'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** The ways to more people to talk with. */
export function AddMorePopup({ close }: { close: () => void }) {
  useBackKey(true, close)
  const { add_contacts, new_chat, friend_mobileCon } = getThemeAssets().friend
  const { ADD_FRIENDS, NEW_GROUP_CHAT, RECOMMEND_FRIEND } = words().Friends
  const entries = [
    { title: ADD_FRIENDS, icon: add_contacts, page: 'AddFriend' },
    { title: NEW_GROUP_CHAT, icon: new_chat, page: 'CreateGroupChat' },
    { title: RECOMMEND_FRIEND, icon: friend_mobileCon, page: 'RecommendFriend' },
  ]
  return (
    <Modal
      transparent
      visible
      aria-label={words().Application.MENU}
      animationType={wantsCalm() ? 'none' : 'fade'}
      onRequestClose={close}
    >
      <Pressable tabIndex={-1} aria-hidden onPress={close} style={styles.rest} />
      <View role="menu" onKeyDown={(event) => arrowKeys(event, '[role="menuitem"]')} style={styles.box}>
        {entries.map(({ title, icon, page }) => (
          <Pressable
            key={page}
            role="menuitem"
            onPress={() => {
              close()
              NavigationService.navigate(page)
            }}
            style={({ pressed }) => [styles.entry, pressed && styles.held]}
          >
            <Image source={icon} style={styles.icon} />
            <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
          </Pressable>
        ))}
      </View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  rest: { flex: 1 },
  box: {
    position: 'absolute',
    top: 56,
    right: 12,
    marginTop: covered.top,
    marginRight: covered.right,
    maxWidth: 340,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: look.surface,
    boxShadow: '0 4px 20px rgba(0, 0, 0, 0.35)',
  },
  entry: {
    minHeight: 54,
    gap: 12,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  icon: { width: 28, height: 28 },
  title: { flexShrink: 1, color: look.ink, textAlign: 'left' },
})
