/*
 * Shows the members of a group in one of two modes. In 'view' the rows can't be ticked or pressed;
 * in 'select' they toggle entries in useChosen, and the button in the header hands the choice to
 * cb and leaves the page.
 */
import { ScrollView } from 'react-native'
import { Container } from '@/components'
import { FriendListStore, type Person } from '@/conversation'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { PersonRow } from '../PersonRow'
import { useFriendList } from '../useFriendList'
import { ChooseButton } from './ChooseButton'
import { useChosen } from './useChosen'

interface GroupMemberListProps {
  groupID: string
  mode: 'view' | 'select'
  /** Told whom the user has chosen. */
  cb?: (members: Person[]) => void
}

/** The members of a group, to look at or to choose from. */
export function GroupMemberList({ groupID, mode, cb }: GroupMemberListProps) {
  const userId = useStore(({ user }) => user.currentUser.userId)
  const { chosen, isChosen, toggle } = useChosen()
  // The value isn't used: the hook is called so that a change of the friend list renders the page
  // anew, and the group is then read afresh.
  useFriendList()
  const group = FriendListStore.getGroup(groupID)
  // When choosing, the user's own row is set off.
  const canChoose = mode === 'select'

  function confirm() {
    // A copy goes out, so the receiver can't alter the choice kept here. Nothing waits for what cb
    // does.
    cb?.([...chosen])
    NavigationService.goBack('GroupMemberList')
  }
  return (
    <Container
      headerProps={{
        title: group?.groupName,
        headerRight: canChoose && <ChooseButton count={chosen.length} onPress={confirm} />,
      }}
    >
      <ScrollView>
        {group?.members.map((member) => (
          <PersonRow
            key={member.id}
            name={member.name}
            isChosen={canChoose ? isChosen(member.id) : undefined}
            isOff={canChoose && member.id === userId}
            onPress={canChoose ? () => toggle(member) : undefined}
          />
        ))}
      </ScrollView>
    </Container>
  )
}
