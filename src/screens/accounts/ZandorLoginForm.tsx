/*
 * Works in two stages, told apart by whether `url` is set. While it is undefined, the typed
 * address goes to findPortal, and the answer leads to a toast, a question or the second stage.
 * After that the credentials form takes over, and its result is passed on together with the found
 * address.
 */
import { useRef, useState } from 'react'
import { Keyboard, StyleSheet, Text, View } from 'react-native'
import { Button, Input, SimpleDialog, type SimpleDialogHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { CredentialsForm } from './CredentialsForm'
import { findPortal } from './findPortal'
import { formStyles } from './formStyles'
import type { PortalLogin } from './logInToPortal'

const long = { duration: Toast.DURATION.TOAST_LONG }

/** First the address of a portal, then, once one answers there, name and password. */
export function ZandorLoginForm({ login }: { login(request: PortalLogin): void }) {
  const [address, setAddress] = useState('')
  // Holds what findPortal returned, not what was typed. Setting it is what moves the form on.
  const [url, setUrl] = useState<string>()
  const question = useRef<SimpleDialogHandle>(null)
  const { Application, Profile } = words()

  async function next() {
    Keyboard.dismiss()
    if (!address) return Toast.show(Profile.ENTER_SERVER_ADDRESS)
    GLOBAL.Loading?.setLoading(true, Profile.CONNECTING)
    const found = await findPortal(address)
    GLOBAL.Loading?.setLoading(false)
    if (!found) return Toast.show(Profile.CONNECT_SERVER_FAIL)
    // This value is a marker and no address, so it has to be caught before the test for https.
    if (found === 'unlisted') return Toast.show(Application.SERVER_UNLISTED, long)
    // An https address in upper or lower case goes straight on. With http the user has to confirm
    // first, and declining leaves the address form as it was.
    if (/^https:/i.test(found)) return setUrl(found)
    // The dialog gets its text and action before it is shown, and the action keeps this very
    // address.
    question.current?.set({ text: Application.SERVER_UNSAFE, confirmAction: () => setUrl(found) })
    question.current?.setVisible(true)
  }
  if (url)
    return (
      <CredentialsForm
        nameHint={Profile.ENTER_USERNAME2}
        login={(credentials) => login({ url, ...credentials })}
      />
    )
  return (
    <View style={formStyles.form}>
      <Input
        placeholder={Profile.ENTER_SERVER_ADDRESS}
        keyboardType="url"
        onChangeText={setAddress}
        onSubmitEditing={next}
      />
      <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeSm }]}>
        Example: http://ip:port/zandor/web
      </Text>
      <Button title={Profile.NEXT} onPress={next} style={formStyles.submit} />
      <SimpleDialog ref={question} />
    </View>
  )
}

const styles = StyleSheet.create({ hint: { color: look.quiet, textAlign: 'center' } })
