/*
 * Lists the stored accounts that still have a password on this device. A tap logs another one in
 * through switchTo, while the button for more remembers the row's account and opens a menu that
 * can delete it. Both paths first ask isAtWork, since the account in use can't be switched to and
 * is removed by logging out. The list follows the store: when its users change, the passwords are
 * read again.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Container, type ContainerHandle, PopMenu, type PopMenuHandle } from '@/components'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { credentialStore } from '@/platform/storage/credentialStore'
import { deleteUser, logOut, store, useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { MineItem } from '../mine/list/MineItem'
import { type Account, isAtWork } from './session'
import { switchTo } from './switchTo'

/** The accounts that have logged in on this device: one tap brings another one back to work. */
export function ToggleAccount() {
  const accounts = useAccountsWithPassword()
  const page = useRef<ContainerHandle>(null)
  const menu = useRef<PopMenuHandle>(null)
  // One menu serves all rows, so the account it is about has to be kept here.
  const [chosen, setChosen] = useState<Account>()
  const { Profile, Prompt } = words()

  async function toggleAccount(account: Account) {
    if (isAtWork(account)) return Toast.show(Profile.SWITCH_CURRENT)
    // A fault text is shown as a toast; without one the switch has worked and nothing is said.
    const fault = await whileLoading(page, () => switchTo(account), Profile.SWITCHING)
    if (fault) Toast.show(fault)
  }
  function deleteAccount() {
    if (!chosen) return
    // The current account goes through logOut, the others are simply deleted. Both give a promise,
    // so one handler below reports either failure.
    const work = store.dispatch(isAtWork(chosen) ? logOut({ isOpen: true }) : deleteUser(chosen))
    work.catch((error: unknown) => {
      tellFailure(Prompt.FAILED_TO_DELETE, error)
    })
  }
  return (
    <Container ref={page} headerProps={{ title: Profile.MANAGE_ACCOUNT }}>
      <ScrollView>
        {accounts.map((account) => (
          <MineItem
            key={account.userName}
            image={getPublicAssets().common.icon_avatar}
            text={account.userName}
            onPress={() => void toggleAccount(account)}
            onPressMore={({ nativeEvent: { pageX: x, pageY: y } }) => {
              // Set before the menu opens, because deleteAccount does nothing without a chosen
              // account.
              setChosen(account)
              menu.current?.setVisible(true, { x, y })
            }}
          >
            {account.serverUrl && (
              <Text numberOfLines={1} style={[styles.server, { fontSize: size.fontSize.fontSizeSm }]}>
                {account.serverUrl}
              </Text>
            )}
          </MineItem>
        ))}
        <View style={styles.gap} />
        <SettingRow title={Profile.ADD_ACCOUNT} onPress={() => NavigationService.navigate('Login')} />
      </ScrollView>
      <PopMenu ref={menu} data={[{ title: Profile.DELETE_ACCOUNT, action: deleteAccount }]} />
    </Container>
  )
}

/** Without its password an account can't come back by a tap. */
function useAccountsWithPassword(): Account[] {
  const users = useStore(({ user }) => user.users) as Account[]
  // The list is empty until the first read is done, as passwords come asynchronously.
  const [accounts = []] = useRead(async () => {
    // Promise.all keeps the order of the users, which lets the filter match by position: if the
    // second of three passwords is undefined, the first and third accounts remain.
    const passwords = await Promise.all(users.map((user) => credentialStore.password(user)))
    return users.filter((_, at) => passwords[at] !== undefined)
  }, [users])
  return accounts
}

const styles = StyleSheet.create({ server: { color: look.quiet, textAlign: 'left' }, gap: { height: 20 } })
