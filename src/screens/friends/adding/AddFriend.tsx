import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Button, Container, type ContainerHandle, Input } from '@/components'
import { look } from '@/components/look'
import { whileLoading } from '@/components/whileLoading'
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
          placeholder={Friends.ADD_FRIEND_PLACEHOLDER}
          accessibilityLabel={Friends.ADD_FRIEND_PLACEHOLDER}
          returnKeyType="search"
          showClear
          onChangeText={setText}
          onClear={() => setText('')}
          onSubmitEditing={() => void search()}
          style={styles.field}
        />
        <Button title={Friends.SEARCH} type={text.trim() ? 'BLUE' : 'GRAY'} onPress={() => void search()} />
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
  // On a small phone the button stands below the field.
  bar: {
    padding: 12,
    gap: 8,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  field: { flexGrow: 1, flexBasis: 300, minWidth: 0 },
  nobody: { padding: 24, color: look.quiet, textAlign: 'center' },
})
