import { RefreshControl } from '@/components/RefreshControl'
import { FriendListStore } from '@/conversation'
import { store } from '@/store'

/** Asks the account's other devices for its friends and groups. */
export const refreshFriends = (
  <RefreshControl onRefresh={() => FriendListStore.initFriendList(store.getState().user.currentUser)} />
)
