/*
 * Draws the settings of one group and carries out what is chosen there. Renaming tells the members
 * before it changes the stored list; adding and removing members lead to other pages, of which the
 * one for removing reports back through a callback. Whether the user is the group's master decides
 * which rows show and what the last one does.
 */
import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { FriendListStore, getFriend, MsgConstant, type Person } from '@/conversation'
import { words } from '@/language'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { asks } from '../asks'
import { askToCloseCoworkMap } from '../chat/endCowork'
import { tell } from '../tell'
import { useFriendList } from '../useFriendList'
import { askName } from './askName'
import { CommonRows } from './CommonRows'
import { LastRow } from './LastRow'
import { disbandGroup, leaveGroup } from './leaving'

/** What can be settled about one group. Only who has made it sends members away. */
export function ManageGroup({ targetId: groupID }: { targetId: string }) {
  const userId = useStore(({ user }) => user.currentUser.userId)
  // Called for the renders it brings, so that a new name or a changed membership shows; the group
  // itself comes from the store below.
  useFriendList()
  const group = FriendListStore.getGroup(groupID)
  const isMaster = group?.masterID === userId
  const { Friends } = words()
  const { friend_edit, friend_group } = getThemeAssets().friend

  // askName doesn't wait for this: the input page closes while the members are still being told.
  // If that fails, the old name stays.
  async function rename(name: string) {
    // Who couldn't be told would know the group by another name.
    if (await tell(groupID, { type: MsgConstant.MSG_MODIFY_GROUP_NAME, message: { name } }, name))
      await FriendListStore.modifyGroupList(groupID, name)
  }
  // Question and deed hang on the same flag, so they fit each other: the master is asked about
  // disbanding, anyone else about leaving. The deed is passed on as a function and doesn't start
  // before the question is answered with yes.
  async function end() {
    const question = isMaster ? Friends.DEL_GROUP_CONFIRM2 : Friends.DEL_GROUP_CONFIRM
    const leave = isMaster ? disbandGroup : leaveGroup
    if (await asks(question)) await askToCloseCoworkMap(() => leave(groupID))
  }
  // Given to GroupMemberList as cb, which expects nothing back; hence void drops the promise, and
  // that page closes while the removal is under way.
  const removeMembers = (members: Person[]) => void getFriend().removeGroupMember(groupID, members)
  return (
    <Container headerProps={{ title: group?.groupName }}>
      <ScrollView>
        <CommonRows targetId={groupID} />
        <SettingRow
          icon={friend_edit}
          title={Friends.SET_GROUPNAME}
          onPress={() => askName(Friends.SET_GROUPNAME, group?.groupName ?? '', rename)}
        />
        <SettingRow
          icon={friend_group}
          title={Friends.LIST_MEMBERS}
          onPress={() => NavigationService.navigate('GroupMemberList', { groupID, mode: 'view' })}
        />
        <SettingRow
          icon={friend_group}
          title={Friends.ADD_MEMBER}
          onPress={() => NavigationService.navigate('CreateGroupChat', { groupID })}
        />
        {isMaster && (
          <SettingRow
            icon={friend_group}
            title={Friends.DELETE_MEMBER}
            onPress={() =>
              NavigationService.navigate('GroupMemberList', { groupID, mode: 'select', cb: removeMembers })
            }
          />
        )}
        <LastRow title={isMaster ? Friends.DISBAND_GROUP : Friends.LEAVE_GROUP} onPress={end} />
      </ScrollView>
    </Container>
  )
}
