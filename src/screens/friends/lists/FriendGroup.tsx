import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { EmptyView } from '@/components'
import { PersonRow } from '../PersonRow'
import { useFriendList } from '../useFriendList'
import type { FriendListProps } from './FriendList'
import { openChat } from './openChat'
import { refreshFriends } from './refreshFriends'

/** The groups that the account belongs to. */
export function FriendGroup({ callBack = openChat }: FriendListProps) {
  const groups = useFriendList()?.groupInfo ?? []
  return (
    <ScrollView
      refreshControl={refreshFriends}
      contentContainerStyle={groups.length === 0 && { flexGrow: 1 }}
    >
      {groups.length === 0 && <EmptyView />}
      {groups.map(({ id, groupName }) => (
        <PersonRow
          key={id}
          name={groupName}
          icon={getThemeAssets().friend.contact_photo}
          onPress={() => callBack(id)}
        />
      ))}
    </ScrollView>
  )
}
