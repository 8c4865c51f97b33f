import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container, HeaderButton, MainTabBar, MTBtn, SwipeTabs, UnreadDot } from '@/components'
import { look } from '@/components/look'
import { UserType } from '@/constants/UserType'
import { getFriend } from '@/conversation'
import { words } from '@/language'
import { useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { AddMorePopup } from './lists/AddMorePopup'
import { FriendGroup } from './lists/FriendGroup'
import { FriendList } from './lists/FriendList'
import { FriendMessage } from './lists/FriendMessage'
import { openChat } from './lists/openChat'

/** The tab of the people one works with: what was said, friends and groups. */
export function Friend() {
  const isOnline = UserType.isOnlineUser(useStore(({ user }) => user.currentUser))
  const [isAdding, setAdding] = useState(false)
  const { Friends, Navigator_Label } = words()
  const addButton = (
    <HeaderButton
      icon={getThemeAssets().friend.add_friends}
      aria-label={words().Application.MENU}
      aria-haspopup="menu"
      onPress={() => setAdding(true)}
    />
  )
  return (
    <Container
      headerProps={{
        title: Navigator_Label.FRIENDS,
        withoutBack: true,
        headerRight: isOnline ? addButton : undefined,
      }}
      bottomBar={<MainTabBar navigation={NavigationService} />}
      showFullInMap
      hideInBackground={false}
    >
      {isOnline ? (
        <SwipeTabs
          start={1}
          tabs={[
            {
              title: Friends.MESSAGES,
              mark: <UnreadDot style={styles.dot} />,
              page: () => <FriendMessage onChoose={openChat} />,
            },
            { title: Friends.FRIENDS, page: () => <FriendList /> },
            { title: Friends.GROUPS, page: () => <FriendGroup /> },
          ]}
        />
      ) : (
        <LogIn />
      )}
      <AddMorePopup show={isAdding} closeModal={setAdding} addMore={getFriend().addMore} />
    </Container>
  )
}

/** Only accounts of the online service have friends. */
const LogIn = () => (
  <View style={styles.logIn}>
    <MTBtn
      title="Online"
      image={getThemeAssets().share.online}
      onPress={() => NavigationService.navigate('Login', { show: ['Online'] })}
    />
    <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeLg }]}>{words().Friends.LOGOUT}</Text>
  </View>
)

const styles = StyleSheet.create({
  dot: { top: 6, right: 6, width: 12, height: 12 },
  logIn: { flex: 1, padding: 24, gap: 20, alignItems: 'center', justifyContent: 'center' },
  hint: { maxWidth: 420, color: look.quiet, textAlign: 'center' },
})
