/*
 * Wraps the shared credentials form and adds to its result whether the name is to be taken as an
 * email. Only a name of exactly eleven digits gives `isEmail: false`; ten digits, or digits with a
 * letter among them, give true. The links to registration and to a forgotten password go in as
 * children, below the login button.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { CredentialsForm } from './CredentialsForm'
import type { OnlineLogin } from './logInOnline'

/** Name and password of an account of the online service, and the ways to a new one. */
export function OnlineLoginForm(props: { login(request: OnlineLogin): void; showRegister?: boolean }) {
  // Both links hang on this one flag, the one for a forgotten password included, and they are
  // shown unless the caller passes false.
  const { login, showRegister = true } = props
  const { Profile } = words()
  return (
    <CredentialsForm
      nameHint={Profile.USERNAME_ALL}
      login={(credentials) => login({ isEmail: !/^\d{11}$/.test(credentials.userName), ...credentials })}
    >
      {showRegister && (
        <View style={styles.links}>
          <Link
            title={Profile.REGISTER}
            onPress={() => NavigationService.navigate('Protocol', { type: 'Register' })}
          />
          <Link title={Profile.FORGET_PASSWORD} onPress={() => NavigationService.navigate('GetBack')} />
        </View>
      )}
    </CredentialsForm>
  )
}

/**
 * The title's size is read at each render, so it stays out of the style sheet, which is made once.
 */
function Link({ title, onPress }: { title: string; onPress(): void }) {
  return (
    <Pressable role="link" onPress={onPress} style={styles.link}>
      <Text style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  links: { gap: 12, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  link: { minHeight: 44, justifyContent: 'center' },
  title: { color: color.accent },
})
