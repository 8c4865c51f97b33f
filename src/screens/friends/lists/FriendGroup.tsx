import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { EmptyView } from '@/components'
import { PersonRow } from '../PersonRow'
import { useFriendList } from '../useFriendList'

/** The groups that the account belongs to. */
export function FriendGroup({ onChoose }: { onChoose: (groupId: string) => void }) {
  const groups = useFriendList()?.groupInfo ?? []
  if (groups.length === 0) return <EmptyView />
  return (
    <ScrollView>
      {groups.map(({ id, groupName }) => (
        <PersonRow
          key={id}
          name={groupName}
          icon={getThemeAssets().friend.contact_photo}
          onPress={() => onChoose(id)}
        />
      ))}
    </ScrollView>
  )
}
