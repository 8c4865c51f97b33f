import { Container, SwipeTabs } from '@/components'
import { words } from '@/language'
import { usePageParams } from '@/utils/navigation/page'
import { FriendGroup } from '../lists/FriendGroup'
import { FriendList } from '../lists/FriendList'

interface SelectFriendParams {
  /** Friends alone by default. */
  showType: 'friend' | 'all'
  /** Told the id of the friend or group. The page stays open. */
  callBack: (id: string) => void
}

/** Lets the user choose whom something is for. */
export function SelectFriend() {
  const { showType, callBack } = usePageParams<SelectFriendParams>()
  const choose = (id: string) => callBack?.(id)
  const { Friends } = words()
  return (
    <Container headerProps={{ title: Friends.TITLE_CHOOSE_FRIEND }}>
      {showType === 'all' ? (
        <SwipeTabs
          tabs={[
            { title: Friends.FRIENDS, page: () => <FriendList callBack={choose} /> },
            { title: Friends.GROUPS, page: () => <FriendGroup callBack={choose} /> },
          ]}
        />
      ) : (
        <FriendList callBack={choose} />
      )}
    </Container>
  )
}
