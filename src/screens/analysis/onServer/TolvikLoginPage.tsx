/*
 * Shows a form for server address, user name and password, and dispatches loginTolvik with them.
 * The address text is parsed by gisServerAt on each render, and `missing` checks the outcome
 * before anything is sent. The login starts from the button or from submitting the password field.
 * A success leaves the page; a failed answer stays on it with a toast, so the entries can be
 * corrected.
 */
import { useEffect, useState } from 'react'
import { Keyboard, ScrollView, StyleSheet, Text } from 'react-native'
import { Button, Container, Input } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { addressOf, gisServerAt } from '@/platform/askGisServer'
import { formStyles } from '@/screens/accounts/formStyles'
import { loginTolvik, store, tolvikPassword } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { hasTeamService } from '@/utils/teamService'
import { Toast } from '@/utils/toast'

/** Logs in to a GIS server. Its fields begin with what was typed last. */
export function TolvikLoginPage() {
  // Read once through the initializer: later changes of the store don't reach the fields, nor do
  // they make the effect that depends on `last` run again and refill the password.
  const [last] = useState(() => store.getState().online.tolvikData)
  const [address, setAddress] = useState(() => addressOf(last))
  const [userName, setUserName] = useState(last.userName)
  const [password, setPassword] = useState('')
  const { Analyst_Labels, Analyst_Prompt, Application, Profile, Prompt } = words()
  // The kept password arrives later than the first render. It fills the field only if that is
  // empty by then, so what the user has begun to type isn't overwritten.
  useEffect(() => {
    if (last.userName)
      void tolvikPassword.of(last).then((kept) => kept && setPassword((typed) => typed || kept))
  }, [last])

  const server = gisServerAt(address)
  // Gives the first thing that is wrong, in the order of the fields, or undefined when the form
  // can be sent. An empty address is told apart from one that gisServerAt can't read.
  function missing(): string | undefined {
    if (!address) return Profile.ENTER_SERVER_ADDRESS
    if (!server) return Profile.ENTER_VALID_SERVER_ADDRESS
    if (!userName) return Profile.ENTER_USERNAME2
    return password ? undefined : Profile.ENTER_PASSWORD
  }
  async function login() {
    Keyboard.dismiss()
    const reason = missing()
    if (reason) return Toast.show(reason)
    GLOBAL.Loading?.setLoading(true, Prompt.LOG_IN)
    // `server!` holds because `missing` has given a reason for any address without a server.
    const answer = await store.dispatch(loginTolvik({ ...server!, userName, password }))
    GLOBAL.Loading?.setLoading(false)
    if (answer?.succeed === true) return NavigationService.goBack('TolvikLoginPage')
    const why = answer?.code === 'unlisted' ? Application.SERVER_UNLISTED : Analyst_Prompt.LOGIN_TOLVIK_FAILED
    Toast.show(why, { duration: Toast.DURATION.TOAST_LONG })
  }

  const hint = [styles.hint, { fontSize: size.fontSize.fontSizeSm }]
  return (
    <Container headerProps={{ title: Analyst_Labels.TOLVIK_LOGIN }}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={formStyles.page}>
        <Input
          placeholder={Profile.ENTER_SERVER_ADDRESS}
          keyboardType="url"
          value={address}
          onChangeText={setAddress}
          showClear
          onClear={() => setAddress('')}
        />
        <Text style={hint}>eg: {hasTeamService() ? location.host : '192.168.1.20:8090'}</Text>
        <Input
          placeholder={Profile.ENTER_USERNAME2}
          textContentType="username"
          value={userName}
          onChangeText={setUserName}
          showClear
          onClear={() => setUserName('')}
        />
        <Input
          placeholder={Profile.ENTER_PASSWORD}
          textContentType="password"
          secureTextEntry
          value={password}
          onChangeText={setPassword}
          showClear
          onClear={() => setPassword('')}
          onSubmitEditing={login}
        />
        <Text style={hint}>{Application.SERVER_MAYBE_UNSAFE}</Text>
        <Button title={Profile.LOGIN} onPress={login} style={formStyles.submit} />
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({ hint: { color: look.quiet, textAlign: 'center' } })
