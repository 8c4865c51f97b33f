/*
 * Draws the settings of one friend, whose name is read from FriendListStore on each render. A new
 * name goes from askName straight to modifyFriendList, while deleting passes through a question
 * first.
 */
import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { FriendListStore } from '@/conversation'
import { words } from '@/language'
import { asks } from '../asks'
import { askToCloseCoworkMap } from '../chat/endCowork'
import { useFriendList } from '../useFriendList'
import { askName } from './askName'
import { CommonRows } from './CommonRows'
import { LastRow } from './LastRow'
import { endFriendship } from './leaving'

/** What can be settled about one friend. */
export function ManageFriend({ targetId }: { targetId: string }) {
  // Called for the renders it brings: a changed name shows in the title without further steps.
  useFriendList()
  // A friend who is no longer in the list gives an empty title instead of an error.
  const name = FriendListStore.getFriend(targetId)?.markName ?? ''
  const { Friends } = words()
  return (
    <Container headerProps={{ title: name }}>
      <ScrollView>
        <CommonRows targetId={targetId} />
        <SettingRow
          icon={getThemeAssets().friend.friend_edit}
          title={Friends.SET_MARKNAME}
          onPress={() =>
            askName(Friends.SET_MARKNAME, name, (next) => FriendListStore.modifyFriendList(targetId, next))
          }
        />
        <LastRow
          title={Friends.DELETE_FRIEND}
          onPress={async () => {
            // endFriendship is handed over as a function, so it is up to askToCloseCoworkMap when
            // it runs. A no to the first question stops before that.
            if (await asks(Friends.ALERT_DEL_FRIEND)) await askToCloseCoworkMap(() => endFriendship(targetId))
          }}
        />
      </ScrollView>
    </Container>
  )
}
