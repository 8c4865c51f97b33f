/*
 * Keeps the typed name and password in its own state and hands both to `login`, either from the
 * button or from the submit key of the password field. Nothing is checked or trimmed here:
 * untouched fields arrive as empty strings. Whoever renders the form decides which server is asked
 * and what goes below the button.
 */
import { type ReactNode, useState } from 'react'
import { Keyboard, View } from 'react-native'
import { Button, Input } from '@/components'
import { words } from '@/language'
import { formStyles } from './formStyles'

export interface Credentials {
  userName: string
  password: string
}

interface CredentialsFormProps {
  /** What the server takes as a name. */
  nameHint: string
  login(credentials: Credentials): void
  /** Below the button. */
  children?: ReactNode
}

/** Name and password of an account, whichever server it is on. */
export function CredentialsForm({ nameHint, login, children }: CredentialsFormProps) {
  const [userName, setUserName] = useState('')
  const [password, setPassword] = useState('')
  const { Profile } = words()

  function submit() {
    Keyboard.dismiss()
    login({ userName, password })
  }
  return (
    <View style={formStyles.form}>
      <Input placeholder={nameHint} textContentType="username" onChangeText={setUserName} />
      <Input
        secureTextEntry
        placeholder={Profile.ENTER_PASSWORD}
        textContentType="password"
        onChangeText={setPassword}
        onSubmitEditing={submit}
      />
      <Button title={Profile.LOGIN} onPress={submit} style={formStyles.submit} />
      {children}
    </View>
  )
}
