/*
 * Lays out the friends in sections, one for each initial, as byInitial groups them, and leaves the
 * look of a friend to the caller's renderFriend. Beside the list stands a column of letters; a
 * press on one scrolls to the header of its section. The two are joined by a map from letter to
 * header element, which the headers fill as they mount.
 */
import { type ReactNode, useRef } from 'react'
import { Pressable, ScrollView, type ScrollViewProps, StyleSheet, Text, View } from 'react-native'
import { EmptyView } from '@/components'
import { wantsCalm } from '@/components/glide'
import { look } from '@/components/look'
import type { FriendEntry } from '@/conversation'
import { words } from '@/language'
import { size } from '@/styles'
import { useFriendList } from '../useFriendList'
import { byInitial } from './byInitial'

/**
 * With indexFrom at 5, four sections show no letters at the edge and five do. Left at 0, the
 * letters show as soon as there is one friend to list.
 */
export interface InitialListProps {
  /**
   * The results land in an array, so each needs a key of its own, such as the friend's id.
   */
  renderFriend: (friend: FriendEntry) => ReactNode
  /** The letters at the edge show from so many sections on. */
  indexFrom?: number
  refreshControl?: ScrollViewProps['refreshControl']
}

/** The friends of the account by their initials. */
export function InitialList({ renderFriend, indexFrom = 0, refreshControl }: InitialListProps) {
  // byInitial leaves out friends whose isFriend is 2, so a list with such entries alone counts as
  // empty here.
  const sections = byInitial(useFriendList()?.userInfo ?? [])
  const isEmpty = sections.length === 0
  const { Friends, Navigator_Label } = words()
  // Kept in a ref, since filling it must not cause another render.
  const headers = useRef(new Map<string, HTMLElement>())
  const behavior = wantsCalm() ? 'instant' : 'smooth'
  return (
    <View style={styles.frame}>
      <ScrollView
        refreshControl={refreshControl}
        style={styles.list}
        contentContainerStyle={isEmpty && styles.filled}
      >
        {isEmpty && (
          <EmptyView title={`${Friends.NO_FRIEND}\n\n${Navigator_Label.FRIENDS} › ${Friends.ADD_FRIENDS}`} />
        )}
        {sections.map(({ letter, friends }) => (
          <View key={letter} role="group" aria-label={letter}>
            <Text
              aria-hidden
              ref={(header) => {
                // React passes null when a header goes. Its old entry then stays in the map, but
                // the column is drawn from the current sections, so no letter leads to it.
                if (header) headers.current.set(letter, header as unknown as HTMLElement)
              }}
              style={[styles.letter, { fontSize: size.fontSize.fontSizeSm }]}
            >
              {letter}
            </Text>
            {friends.map(renderFriend)}
          </View>
        ))}
      </ScrollView>
      {!isEmpty && sections.length >= indexFrom && (
        <ScrollView style={styles.index} contentContainerStyle={styles.letters}>
          {sections.map(({ letter }) => (
            <Pressable
              key={letter}
              role="button"
              aria-label={letter}
              onPress={() => headers.current.get(letter)?.scrollIntoView({ behavior })}
              style={styles.jump}
            >
              <Text style={{ color: look.ink, fontSize: size.fontSize.fontSizeXs }}>{letter}</Text>
            </Pressable>
          ))}
        </ScrollView>
      )}
    </View>
  )
}

/**
 * The column keeps its 44 and the list takes the rest of the width. Few letters sit in the middle
 * of the column; many can be scrolled.
 */
const styles = StyleSheet.create({
  frame: { flex: 1, flexDirection: 'row' },
  list: { flex: 1 },
  filled: { flexGrow: 1 },
  letter: {
    paddingVertical: 5,
    paddingHorizontal: 16,
    color: look.quiet,
    fontWeight: '600',
    textAlign: 'left',
    backgroundColor: look.held,
  },
  index: { flexGrow: 0, width: 44, borderLeftWidth: 1, borderLeftColor: look.line },
  letters: { flexGrow: 1, justifyContent: 'center' },
  jump: { minHeight: 26, alignItems: 'center', justifyContent: 'center' },
})
