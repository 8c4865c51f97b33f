import { type ReactNode, useRef } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { EmptyView } from '@/components'
import { wantsCalm } from '@/components/glide'
import { look } from '@/components/look'
import type { FriendEntry } from '@/conversation'
import { words } from '@/language'
import { size } from '@/styles'
import { useFriendList } from '../useFriendList'
import { byInitial } from './byInitial'

export interface InitialListProps {
  renderFriend: (friend: FriendEntry) => ReactNode
  /** The letters at the edge show from so many sections on. */
  indexFrom?: number
}

/** The friends of the account by their initials. */
export function InitialList({ renderFriend, indexFrom = 0 }: InitialListProps) {
  const sections = byInitial(useFriendList()?.userInfo ?? [])
  const headers = useRef(new Map<string, HTMLElement>())
  if (sections.length === 0) return <EmptyView title={words().Friends.NO_FRIEND} />
  const behavior = wantsCalm() ? 'instant' : 'smooth'
  return (
    <View style={styles.frame}>
      <ScrollView style={styles.list}>
        {sections.map(({ letter, friends }) => (
          <View key={letter} role="group" aria-label={letter}>
            <Text
              aria-hidden
              ref={(header) => {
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
      {sections.length >= indexFrom && (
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

const styles = StyleSheet.create({
  frame: { flex: 1, flexDirection: 'row' },
  list: { flex: 1 },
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
