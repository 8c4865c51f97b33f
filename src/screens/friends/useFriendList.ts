import { useSyncExternalStore } from 'react'
import { FriendListStore } from '@/conversation'

/** Friends and groups of the account, as they are now. */
export const useFriendList = () =>
  useSyncExternalStore(FriendListStore.subscribe, FriendListStore.getFriendList)
