import { useEffect, useRef, useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native'
import { Button, Container } from '@/components'
import { look } from '@/components/look'
import { FriendListStore } from '@/conversation'
import { me } from '@/conversation/currentUser'
import { words } from '@/language'
import { type Contact, pickContacts } from '@/platform/contacts'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { PersonRow } from '../PersonRow'
import { choosePerson } from './choosePerson'
import { type Candidate, findContacts } from './findContacts'
import { findUser } from './findUser'

/** Who of the phone's contacts has an account, and isn't a friend yet. */
export function RecommendFriend() {
  const [candidates, setCandidates] = useState<readonly Candidate[]>([])
  const [isSearching, setSearching] = useState(false)
  const isOpen = useRef(true)
  const { Friends } = words()

  async function search() {
    const contacts = await pickContacts().catch((error): Contact[] | undefined => {
      console.warn(`There are no contacts: ${error}`)
      return undefined
    })
    if (!contacts) {
      GLOBAL.SimpleDialog?.set({ text: Friends.PERMISSION_DENIED_CONTACT })
      return GLOBAL.SimpleDialog?.setVisible(true)
    }
    setSearching(true)
    const found = new Map<string, Candidate>()
    const take = (candidate: Candidate) => {
      if (candidate.id === me().userId || FriendListStore.isFriend(candidate.id)) return
      found.set(candidate.id, candidate)
      setCandidates([...found.values()])
    }
    await findContacts(contacts, findUser, take, () => isOpen.current)
    setSearching(false)
    if (isOpen.current && found.size === 0) Toast.show(Friends.FIND_NONE)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page asks by itself once, when it opens
  useEffect(() => {
    isOpen.current = true
    void search()
    return () => {
      isOpen.current = false
    }
  }, [])

  return (
    <Container headerProps={{ title: Friends.RECOMMEND_FRIEND }}>
      {isSearching && (
        <View role="progressbar" aria-label={Friends.SEARCHING} style={styles.strip}>
          <ActivityIndicator aria-hidden size="small" color={look.quiet} />
          <Text style={[styles.searching, { fontSize: size.fontSize.fontSizeMd }]}>{Friends.SEARCHING}</Text>
        </View>
      )}
      <ScrollView>
        {candidates.map((candidate) => (
          <PersonRow
            key={candidate.id}
            name={candidate.name}
            note={candidate.contact}
            onPress={() => void choosePerson(candidate)}
          />
        ))}
      </ScrollView>
      {!isSearching && (
        <View style={styles.again}>
          <Button title={Friends.SEARCH} onPress={() => void search()} />
        </View>
      )}
    </Container>
  )
}

const styles = StyleSheet.create({
  strip: { height: 48, gap: 10, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  searching: { color: look.quiet },
  again: { padding: 16, alignItems: 'center' },
})
