/*
 * Collects the fields of a new account in one object and sends them to the online service. A code
 * is requested for the typed phone number first, and it is itself one of the required fields, so
 * registering comes after getCode in practice. Field names, their order and their prompts come
 * from a single table, which also drives the search for what is still missing. One service object
 * carries the page load, the code request and the registration.
 */
import { useEffect, useRef, useState } from 'react'
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native'
import { Button, CheckBox, Container, type ContainerHandle, Input } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { OnlineServicesUtils, type Registration } from '@/utils/OnlineServicesUtils'
import { Toast } from '@/utils/toast'
import { formStyles } from './formStyles'

/** In their order, with what each one asks for. */
const fields = {
  nickname: 'ENTER_USERNAME',
  realName: 'ENTER_REALNAME',
  company: 'ENTER_COMPANY',
  email: 'ENTER_EMAIL',
  password: 'ENTER_PASSWORD',
  phoneNumber: 'ENTER_MOBILE',
  SMSVerifyCode: 'ENTER_CODE',
} as const
/**
 * Derived from the table, so a new entry there gets an input and becomes required without further
 * changes.
 */
type Field = keyof typeof fields

const keyboards: Partial<Record<Field, 'email-address' | 'phone-pad'>> = {
  email: 'email-address',
  phoneNumber: 'phone-pad',
}

/** Makes a new account of the online service. Whoever has one logs in afterwards. */
export function Register() {
  // The function form makes the service once, at the first render; a plain `new` would build
  // another at each keystroke.
  const [service] = useState(() => new OnlineServicesUtils('online'))
  const [typed, setTyped] = useState<Partial<Registration>>({})
  const [isAgreed, setAgreed] = useState(true)
  /** What the service says about the code. */
  const [hint, setHint] = useState('')
  const page = useRef<ContainerHandle>(null)
  const { Profile, Prompt } = words()
  // With `void` the effect returns undefined. React would otherwise get the promise where it
  // expects a cleanup function.
  useEffect(() => void service.loadPhoneRegisterPage(), [service])

  async function getCode() {
    if (!typed.phoneNumber) return Toast.show(Profile.ENTER_MOBILE)
    const answer = await service.sendSMSVerifyCode(typed.phoneNumber)
    // Only false stands for a failed request. Some text is shown as the hint, and an empty answer
    // means that the code was sent.
    if (answer === false) return Toast.show(Prompt.NETWORK_ERROR)
    setHint(answer || Prompt.VERIFICATION_CODE_SENT)
  }
  // The first gap in the table's order, where an emptied field counts as missing too. With only
  // nickname and realName typed this is `company`, and its prompt is what the toast says.
  const missing = (Object.keys(fields) as Field[]).find((field) => !typed[field])
  async function register() {
    Keyboard.dismiss()
    // The button still calls this while a field is missing, although it isn't shown as ready, so a
    // press tells what to fill in. Without the agreement it has no handler at all.
    if (missing) return Toast.show(Profile[fields[missing]])
    page.current?.setLoading(true, Prompt.REGISTERING)
    // The cast holds because the check above has found a value for each field of the table.
    const answer = await service.register('phone', typed as Registration)
    page.current?.setLoading(false)
    // Success is exactly true. A text is the service's reason and is shown as it is; other answers
    // get the general message.
    if (answer !== true) return Toast.show(answer || Prompt.REGIST_FAILED)
    Toast.show(Prompt.REGIST_SUCCESS)
    NavigationService.goBack('Register')
  }

  const text = { fontSize: size.fontSize.fontSizeMd }
  // The setter builds on the state before it, so quick changes in two fields don't overwrite each
  // other. The key is needed because most inputs are rendered from a list.
  const input = (field: Field) => (
    <Input
      key={field}
      placeholder={Profile[fields[field]]}
      secureTextEntry={field === 'password'}
      keyboardType={keyboards[field]}
      onChangeText={(value) => setTyped((before) => ({ ...before, [field]: value }))}
      style={[styles.field, field === 'SMSVerifyCode' && styles.codeField]}
    />
  )
  return (
    <Container ref={page} scrollable headerProps={{ title: `${Profile.REGISTER} Online`, headerOnTop: true }}>
      <View style={formStyles.page}>
        {(Object.keys(fields) as Field[]).filter((field) => field !== 'SMSVerifyCode').map(input)}
        <View style={styles.code}>
          {input('SMSVerifyCode')}
          <Pressable role="button" onPress={getCode} style={styles.link}>
            <Text style={[styles.linked, text]}>{Profile.GET_CODE}</Text>
          </Pressable>
        </View>
        <Text role="status" style={[styles.text, text]}>
          {hint}
        </Text>
        <View style={styles.line}>
          <CheckBox
            aria-label={Profile.REGISTER_READ_PROTOCAL + Profile.REGISTER_ONLINE_PROTOCAL}
            checked={isAgreed}
            onChange={setAgreed}
          />
          <View style={styles.agreement}>
            <Text style={[styles.text, text]}>{Profile.REGISTER_READ_PROTOCAL}</Text>
            <Pressable
              role="link"
              onPress={() => NavigationService.navigate('Protocol', { type: 'OrvaneOnlineProtocal' })}
            >
              <Text style={[styles.linked, text]}>{Profile.REGISTER_ONLINE_PROTOCAL}</Text>
            </Pressable>
          </View>
        </View>
        <Button
          title={Profile.REGISTER}
          isReady={isAgreed && !missing}
          onPress={isAgreed ? register : undefined}
          style={formStyles.submit}
        />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  field: { flexGrow: 1, flexShrink: 1 },
  code: { gap: 10, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' },
  // A long language brings the button below it.
  codeField: { minWidth: 250 },
  line: { gap: 10, flexDirection: 'row', alignItems: 'center' },
  link: { minHeight: 48, justifyContent: 'center' },
  linked: { color: color.accent, textAlign: 'left' },
  agreement: { flex: 1, minWidth: 0 },
  text: { color: look.ink, textAlign: 'left' },
})
