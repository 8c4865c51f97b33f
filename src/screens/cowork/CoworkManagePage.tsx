/*
 * Shows the invitations stored for the current user, and offers to begin a cowork of one's own.
 * The list comes straight from the store, so a removal needs no refresh here: `remove` dispatches,
 * and the selector delivers what is left. Users who aren't online see a hint to log in instead of
 * the list, and the same button then leads them to the login page.
 */
import { ScrollView, StyleSheet } from 'react-native'
import { Container, EmptyView, TextBtn } from '@/components'
import { look } from '@/components/look'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { type CoworkInvitation, deleteInvite, store, useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { noData } from '@/utils/whyEmpty'
import { asks } from '../friends/asks'
import { CoworkInvitationCard } from '../friends/chat/CoworkInvitationCard'
import { chooseCowork } from './createCowork'

/**
 * One shared list for users without an entry, so that `invites` keeps its identity from one render
 * to the next.
 */
const nothing: readonly CoworkInvitation[] = []

/** Invitations to work on a map together: a tap joins, a long one removes. */
export function CoworkManagePage() {
  const user = useStore((state) => state.user.currentUser)
  // Invitations are filed under the user's id as a text, so another account gets another list.
  const invites = useStore(({ cowork }) => cowork.invites[String(user.userId)]) ?? nothing
  const isOnline = UserType.isOnlineUser(user)
  const { Find, Prompt } = words()

  // The button stays in the header in both cases, and the check is made at the press.
  function create() {
    if (isOnline) chooseCowork()
    else NavigationService.navigate('Login', { show: ['Online'] })
  }
  // The three conditions exclude each other: not online, online with nothing, online with
  // invitations.
  return (
    <Container
      showFullInMap
      hideInBackground={false}
      headerProps={{
        title: Find.ONLINE_COWORK,
        headerRight: <TextBtn btnText={Prompt.CREATE} btnClick={create} />,
      }}
    >
      {!isOnline && <EmptyView title={Find.COWORK_LOGIN} />}
      {isOnline && invites.length === 0 && <EmptyView title={noData(Find.ONLINE_COWORK, Prompt.CREATE)} />}
      {isOnline && invites.length > 0 && (
        <ScrollView style={styles.page} contentContainerStyle={styles.list}>
          {invites.map((invite) => (
            <CoworkInvitationCard
              key={invite.coworkId}
              data={invite}
              style={styles.card}
              onLongPress={remove}
            />
          ))}
        </ScrollView>
      )}
    </Container>
  )
}

/**
 * Needs nothing from the component, so it stands outside and is the same function for every card.
 * Without a yes to the question nothing is dispatched.
 */
async function remove(invite: CoworkInvitation): Promise<void> {
  if (await asks(words().Friends.DELETE_COWORK_ALERT)) await store.dispatch(deleteInvite(invite))
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: look.held },
  list: { paddingVertical: 16, gap: 12, alignItems: 'center' },
  card: { width: '90%', maxWidth: 560 },
})
