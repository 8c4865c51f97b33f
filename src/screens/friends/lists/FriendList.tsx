import { getThemeAssets } from '@/assets'
import { PersonRow } from '../PersonRow'
import { InitialList } from './InitialList'

/** The friends of the account. */
export const FriendList = ({ onChoose }: { onChoose: (friendId: string) => void }) => (
  <InitialList
    indexFrom={31}
    renderFriend={({ id, markName }) => (
      <PersonRow
        key={id}
        name={markName}
        icon={getThemeAssets().friend.contact_photo}
        onPress={() => onChoose(id)}
      />
    )}
  />
)
