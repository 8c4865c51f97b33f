/*
 * Supplies the rows for InitialList, which groups them by letter. A press hands the friend's id to
 * callBack, or opens the conversation where none is given.
 */
import { getThemeAssets } from '@/assets'
import { PersonRow } from '../PersonRow'
import { InitialList } from './InitialList'
import { openChat } from './openChat'
import { refreshFriends } from './refreshFriends'

/**
 * FriendGroup takes these props too; there the id is a group's.
 */
export interface FriendListProps {
  /** In place of the conversation. */
  callBack?: (id: string) => void
}

/** The friends of the account. */
export const FriendList = ({ callBack = openChat }: FriendListProps) => (
  <InitialList
    indexFrom={31}
    refreshControl={refreshFriends}
    renderFriend={({ id, markName }) => (
      <PersonRow
        key={id}
        name={markName}
        icon={getThemeAssets().friend.contact_photo}
        onPress={() => callBack(id)}
      />
    )}
  />
)
