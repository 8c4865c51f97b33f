/*
 * Shows published maps on two pages that share one list component: everybody's, and those of the
 * account's friends. A page supplies the shelf to read from and, for friends, a test that is
 * applied to the items after they were read. The friends' page reads maps only for an online user
 * and otherwise shows a message.
 */
import type { ReactNode } from 'react'
import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { Container, EmptyView } from '@/components'
import { ConstPath } from '@/constants/ConstPath'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { onlineWeb } from '@/platform/onlineService'
import { useStore } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { useFriendList } from '../friends/useFriendList'
import { PublicList } from './PublicList'
import { PublicRow } from './PublicRow'
import type { PublicMapShelf } from './publicMaps'
import { usePublicMaps } from './usePublicMaps'

const everybodys: PublicMapShelf = { cache: `${ConstPath.CachePath}publicMap.txt` }

/** Maps that people have published. */
export const PublicMap = () => (
  <Container headerProps={{ title: words().Prompt.PUBLIC_MAP }}>
    <Maps shelf={everybodys} />
  </Container>
)

/** Those of the account's friends. */
export function FriendMap() {
  const user = useStore((state) => state.user.currentUser)
  // Until the friends are known this is empty, so no map passes the test yet.
  const names = useFriendList()?.userInfo.map(({ name }) => name) ?? []
  // Lies in the account's own folder, so that accounts do not share one cached list.
  const cache = `${accountFolder(user.userName)}${ConstPath.RelativePath.Temp}friendMap.txt`
  return (
    <Container headerProps={{ title: words().Friends.FRIENDS }}>
      {UserType.isOnlineUser(user) ? (
        <Maps shelf={{ cache, tags: '["用户数据"]' }} isWanted={({ nickname }) => names.includes(nickname)} />
      ) : (
        <EmptyView title={words().Friends.LOGOUT} />
      )}
    </Container>
  )
}

interface MapsProps {
  shelf: PublicMapShelf
  isWanted?: (item: OnlineDataItem) => boolean
}

function Maps({ shelf, isWanted = () => true }: MapsProps): ReactNode {
  // The hook knows nothing of the filter. PublicList counts the rows that pass, so it can call the
  // list empty although items were read.
  const { items, ...list } = usePublicMaps(shelf)
  return (
    <PublicList {...list}>
      {items.filter(isWanted).map((item) => (
        <PublicRow key={item.id} item={item} server={onlineWeb} />
      ))}
    </PublicList>
  )
}
