/*
 * Shows a small menu at the top right, over a full-screen layer that closes it when pressed. The
 * parent owns whether it shows: the layer, the back key and a chosen entry all go through
 * closeModal(false). A choice reaches the parent as a number, and what follows from it is decided
 * there.
 */
import { Image, Modal, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { arrowKeys } from '@/components/arrowKeys'
import { covered } from '@/components/covered'
import { wantsCalm } from '@/components/glide'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { givesContacts } from '@/platform/contacts'
import { size } from '@/styles'

interface AddMorePopupProps {
  show: boolean
  /**
   * Called here with false alone. The menu keeps no state of its own, so it stays until the parent
   * changes show.
   */
  closeModal: (isShown: boolean) => void
  /** 1: friends, 2: a group, 3: people whom the user may know. */
  addMore: (choice: number) => void
}

/** The ways to more people to talk with. */
export function AddMorePopup({ show, closeModal, addMore }: AddMorePopupProps) {
  const close = () => closeModal(false)
  useBackKey(show, close)
  const { add_contacts, new_chat, friend_mobileCon } = getThemeAssets().friend
  const { ADD_FRIENDS, NEW_GROUP_CHAT, RECOMMEND_FRIEND } = words().Friends
  // The third entry exists only where givesContacts() holds, so there are two or three rows. The
  // numbers are what addMore goes by and serve as keys too, so they must stay distinct.
  const entries = [
    { title: ADD_FRIENDS, icon: add_contacts, choice: 1 },
    { title: NEW_GROUP_CHAT, icon: new_chat, choice: 2 },
    ...(givesContacts() ? [{ title: RECOMMEND_FRIEND, icon: friend_mobileCon, choice: 3 }] : []),
  ]
  return (
    <Modal
      transparent
      visible={show}
      aria-label={words().Application.MENU}
      animationType={wantsCalm() ? 'none' : 'fade'}
      onRequestClose={close}
    >
      <Pressable tabIndex={-1} aria-hidden onPress={close} style={styles.rest} />
      <View role="menu" onKeyDown={(event) => arrowKeys(event, '[role="menuitem"]')} style={styles.box}>
        {entries.map(({ title, icon, choice }) => (
          <ListRow
            key={choice}
            role="menuitem"
            onPress={() => {
              // The menu is told to close before addMore starts whatever belongs to the choice.
              close()
              addMore(choice)
            }}
          >
            <Image source={icon} style={styles.icon} />
            <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
          </ListRow>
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
  icon: { width: 28, height: 28 },
  title: { flexShrink: 1, color: look.ink, textAlign: 'left' },
})
