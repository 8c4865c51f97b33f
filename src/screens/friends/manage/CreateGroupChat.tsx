/*
 * Lets the user tick friends, then makes a new group of them or adds them to the one named by
 * groupID. useChosen keeps the ticks, and ChooseButton shows their number and calls confirm. A
 * choice that doesn't suffice leaves the page open with a toast; otherwise the page closes before
 * the group is changed.
 */
import { Container } from '@/components'
import { FriendListStore, getFriend } from '@/conversation'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { InitialList } from '../lists/InitialList'
import { PersonRow } from '../PersonRow'
import { ChooseButton } from './ChooseButton'
import { useChosen } from './useChosen'

interface CreateGroupChatProps {
  /** Given where friends join this group; else they make a new one. */
  groupID?: string
  /** Told that they have joined. */
  cb?: () => void
}

/** Friends who shall talk in a group. */
export function CreateGroupChat({ groupID, cb }: CreateGroupChatProps) {
  const { chosen, isChosen, toggle } = useChosen()
  const { Friends } = words()

  async function confirm() {
    if (!groupID) {
      // A new group needs two friends besides the user.
      if (chosen.length < 2) return Toast.show(Friends.TOAST_CHOOSE_2)
      NavigationService.goBack('CreateGroupChat')
      return getFriend().createGroupTalk(chosen)
    }
    // Who is a member already is passed over: of three ticked with one in the group, two are
    // added.
    const added = chosen.filter(({ id }) => !FriendListStore.isInGroup(groupID, id))
    if (added.length === 0) return Toast.show(Friends.SYS_FRIEND_ALREADY_IN_GROUP)
    NavigationService.goBack('CreateGroupChat')
    // cb waits for this and isn't called if it fails.
    await getFriend().addGroupMember(groupID, added)
    cb?.()
  }
  return (
    <Container
      headerProps={{
        title: Friends.TITLE_CHOOSE_FRIEND,
        headerRight: <ChooseButton count={chosen.length} onPress={() => void confirm()} />,
      }}
    >
      <InitialList
        renderFriend={({ id, name, markName }) => (
          <PersonRow key={id} name={markName} isChosen={isChosen(id)} onPress={() => toggle({ id, name })} />
        )}
      />
    </Container>
  )
}
