import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Button, Container, type ContainerHandle, Input } from '@/components'
import { look } from '@/components/look'
import { whileLoading } from '@/components/whileLoading'
import { widestWord } from '@/components/widestWord'
import type { Person } from '@/conversation'
import { words } from '@/language'
import { size } from '@/styles'
import { PersonRow } from '../PersonRow'
import { choosePerson } from './choosePerson'
import { findUser } from './findUser'
import { acceptFriendAdd } from './friendship'

/** Finds somebody by phone number, e-mail address or nickname. */
export function AddFriend() {
  const [text, setText] = useState('')
  /** Nobody: looked for in vain. */
  const [found, setFound] = useState<{ person?: Person }>()
  const page = useRef<ContainerHandle>(null)
  const { Friends } = words()
  const hint = Friends.ADD_FRIEND_PLACEHOLDER
  const hintWidth = widestWord([hint.replaceAll(' ', '-')], 0.6, 1) * Math.max(16, size.fontSize.fontSizeMd)

  async function search() {
    if (text === '') return
    const person = await whileLoading(page, () => findUser(text), Friends.SEARCHING)
    setFound({ person })
  }
  return (
    <Container ref={page} headerProps={{ title: Friends.ADD_FRIENDS }}>
      <View style={styles.bar}>
        <Input
          value={text}
          placeholder={hint}
          accessibilityLabel={hint}
          returnKeyType="search"
          showClear={text !== ''}
          onChangeText={setText}
          onClear={() => setText('')}
          onSubmitEditing={() => void search()}
          style={[styles.field, { flexBasis: hintWidth + 24 }]}
        />
        <Button title={Friends.SEARCH} isReady={text.trim() !== ''} onPress={() => void search()} />
      </View>
      <ScrollView keyboardDismissMode="on-drag">
        {found?.person && (
          <PersonRow name={found.person.name} onPress={() => void choosePerson(found.person!)} />
        )}
        {found && !found.person && (
          <Text role="status" style={[styles.nobody, { fontSize: size.fontSize.fontSizeLg }]}>
            {Friends.SYS_NO_SUCH_USER}
          </Text>
        )}
      </ScrollView>
    </Container>
  )
}

/** Whoever knows the page lists friends with it, too. */
AddFriend.acceptFriendAdd = acceptFriendAdd

const styles = StyleSheet.create({
  // Where the field has no room for its hint beside the button, that stands below.
  bar: {
    padding: 12,
    gap: 8,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  field: { flexGrow: 1, minWidth: 0 },
  nobody: { padding: 24, color: look.quiet, textAlign: 'center' },
})
