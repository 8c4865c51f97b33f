import { useState } from 'react'
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native'
import { Button, Input } from '@/components'
import { words } from '@/components/words'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { formStyles } from './formStyles'
import type { OnlineLogin } from './logInOnline'

/** Name and password of an account of the online service, and the ways to a new one. */
export function OnlineLoginForm(props: { login(request: OnlineLogin): void; showRegister?: boolean }) {
  const { login, showRegister = true } = props
  const [userName, setUserName] = useState('')
  const [password, setPassword] = useState('')
  const { Profile } = words()

  function submit() {
    Keyboard.dismiss()
    login({ isEmail: !/^\d{11}$/.test(userName), userName, password })
  }
  return (
    <View style={formStyles.form}>
      <Input placeholder={Profile.USERNAME_ALL} textContentType="username" onChangeText={setUserName} />
      <Input
        secureTextEntry
        placeholder={Profile.ENTER_PASSWORD}
        textContentType="password"
        onChangeText={setPassword}
        onSubmitEditing={submit}
      />
      <Button title={Profile.LOGIN} onPress={submit} style={formStyles.submit} />
      {showRegister && (
        <View style={styles.links}>
          <Link
            title={Profile.REGISTER}
            onPress={() => NavigationService.navigate('Protocol', { type: 'Register' })}
          />
          <Link title={Profile.FORGET_PASSWORD} onPress={() => NavigationService.navigate('GetBack')} />
        </View>
      )}
    </View>
  )
}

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
  title: { color: color.selected_blue },
})
