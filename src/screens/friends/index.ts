/**
 * The chat by one door, for callers from outside. The application fetches each of its pages alone, by `app/pages.ts`.
 */
export { SimpleDialog } from '@/components'
export { MsgConstant } from '@/conversation'
export { ImageViewer, type ImageViewerHandle } from '@/older/screens/friends/ImageViewer'
export { AddFriend } from './adding/AddFriend'
export { InformMessage } from './adding/InformMessage'
export { RecommendFriend } from './adding/RecommendFriend'
export { Chat } from './chat/Chat'
export { Friend as default } from './Friend'
export { CreateGroupChat } from './manage/CreateGroupChat'
export { GroupMemberList } from './manage/GroupMemberList'
export { ManageFriend } from './manage/ManageFriend'
export { ManageGroup } from './manage/ManageGroup'
export { SelectFriend } from './pickers/SelectFriend'
export { SelectModule } from './pickers/SelectModule'
