/*
 * Draws the groups of the friend list as rows, in the order in which that list holds them. The id
 * of a pressed group goes to callBack, which opens its conversation unless the caller gives
 * another.
 */
import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { EmptyView } from '@/components'
import { words } from '@/language'
import { noData } from '@/utils/whyEmpty'
import { PersonRow } from '../PersonRow'
import { useFriendList } from '../useFriendList'
import type { FriendListProps } from './FriendList'
import { openChat } from './openChat'
import { refreshFriends } from './refreshFriends'

/** The groups that the account belongs to. */
export function FriendGroup({ callBack = openChat }: FriendListProps) {
  // A list that isn't there yet counts as an empty one, so the hint for an empty page shows in
  // both cases.
  const groups = useFriendList()?.groupInfo ?? []
  return (
    <ScrollView
      refreshControl={refreshFriends}
      contentContainerStyle={groups.length === 0 && { flexGrow: 1 }}
    >
      {groups.length === 0 && (
        <EmptyView title={noData(words().Navigator_Label.FRIENDS, words().Friends.NEW_GROUP_CHAT)} />
      )}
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
