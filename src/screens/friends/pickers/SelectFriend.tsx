import { Container, SwipeTabs } from '@/components'
import { words } from '@/language'
import { FriendGroup } from '../lists/FriendGroup'
import { FriendList } from '../lists/FriendList'

interface SelectFriendProps {
  /** Friends alone by default. */
  showType?: 'friend' | 'all'
  /** Told the id of the friend or group. The page stays open. */
  callBack: (id: string) => void
}

/** Lets the user choose whom something is for. */
export function SelectFriend({ showType, callBack }: SelectFriendProps) {
  const { Friends } = words()
  return (
    <Container headerProps={{ title: Friends.TITLE_CHOOSE_FRIEND }}>
      {showType === 'all' ? (
        <SwipeTabs
          tabs={[
            { title: Friends.FRIENDS, page: () => <FriendList callBack={callBack} /> },
            { title: Friends.GROUPS, page: () => <FriendGroup callBack={callBack} /> },
          ]}
        />
      ) : (
        <FriendList callBack={callBack} />
      )}
    </Container>
  )
}
