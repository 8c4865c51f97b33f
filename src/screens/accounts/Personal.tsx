/*
 * Lists the details of the current user from the store, with rows for switching the account and
 * for logging out. Logging out takes two steps: the row only opens the dialog, and confirming
 * there dispatches the action.
 */
import { useRef } from 'react'
import { Image, ScrollView, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Container, SimpleDialog, type SimpleDialogHandle } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { logOut, store, useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Account } from './session'

/** What the service answers in place of an address for those who have none. */
const noEmail = ' 立即绑定'

/** Who is at work, and the way out. */
export function Personal() {
  // The fields below are read without a check, so this page has to be shown only while somebody is
  // logged in.
  const user = useStore(({ user }) => user.currentUser) as Account
  const question = useRef<SimpleDialogHandle>(null)
  const { Profile, Prompt } = words()
  // The comparison is exact, leading blank included. The service's placeholder is replaced by a
  // text in the user's language, a real address stays as it is, and a missing one ends up as an
  // empty value in its row.
  const email = user.email === noEmail ? Profile.CONNECT : user.email
  return (
    <Container headerProps={{ title: Profile.MY_ACCOUNT }}>
      <ScrollView>
        <SettingRow
          title={Profile.PROFILE_PHOTO}
          right={<Image source={getPublicAssets().common.icon_avatar} style={styles.photo} />}
        />
        <SettingRow title={Profile.USERNAME} value={user.userName} />
        <SettingRow title={Profile.PHONE} value={user.phoneNumber ?? ''} />
        <SettingRow title={Profile.E_MAIL} value={email ?? ''} />
        <View style={styles.gap} />
        <SettingRow
          title={Profile.SWITCH_ACCOUNT}
          onPress={() => NavigationService.navigate('ToggleAccount')}
        />
        <View style={styles.gap} />
        <SettingRow title={Profile.LOG_OUT} onPress={() => question.current?.setVisible(true)} />
      </ScrollView>
      <SimpleDialog
        ref={question}
        text={Prompt.LOG_OUT}
        confirmAction={() => void store.dispatch(logOut({ isListed: true }))}
      />
    </Container>
  )
}

const styles = StyleSheet.create({ photo: { width: 44, height: 44 }, gap: { height: 20 } })
