/*
 * Lists the members of the running cowork with a switch for each one's track. A switch only calls
 * the session; its new position comes back through `useCowork` once the session reports the
 * change.
 */
import { ScrollView, StyleSheet } from 'react-native'
import { Container, EmptyView } from '@/components'
import { look } from '@/components/look'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { CoworkSession } from '@/conversation'
import { words } from '@/language'
import { useCowork } from './useCowork'

/** Who works on the map, and whose track is shown. */
export function CoworkMember() {
  // Hands out the session's own list. Building a new array in this selector would look like a
  // change at every check and keep the page rendering.
  const members = useCowork((session) => session.members)
  return (
    <Container style={styles.page} headerProps={{ title: words().Friends.COWORK_MEMBER }}>
      {members.length === 0 && <EmptyView />}
      <ScrollView>
        {members.map(({ id, name, show }) => (
          <SwitchRow
            key={id}
            title={name}
            value={show}
            onChange={(isOn) => (isOn ? CoworkSession.showUserTrack(id) : CoworkSession.hideUserTrack(id))}
          />
        ))}
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({ page: { backgroundColor: look.surface } })
