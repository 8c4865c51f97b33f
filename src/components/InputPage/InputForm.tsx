import { type ReactNode, useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { color, size } from '@/styles'
import { proposedName } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize } from '@/utils/screen'
import { TextBtn } from '../Button/TextBtn'
import { Container } from '../Container/Container'
import { Input, type InputHandle } from '../Input/Input'
import { numberKeyboard } from '../Input/numberKeyboard'
import { isDark, look } from '../look'
import { checkValue, type ValueKind } from './checkValue'

export interface InputFormParams {
  value?: string | number
  placeholder?: string
  headerTitle?: string
  /** Above the field: what the value is for. */
  hint?: string
  /** Of the confirm button. */
  btnTitle?: string
  type?: ValueKind
  /** In place of closing the page. */
  backcb?: () => void
}

export interface InputFormProps extends InputFormParams {
  /** Receives the checked value; one that nobody edited as it was given, a name without blanks at its ends. */
  confirm: (value: string | number) => void
  /** Below the field. */
  children?: ReactNode
}

/** Until the callback has left the page, further taps mean the same confirm. */
const REPEAT = 1500

/** A page that asks for one value. */
export function InputForm(props: InputFormProps) {
  const { placeholder = '', headerTitle = '', btnTitle, backcb } = props
  const type = props.type || 'default'
  const [value, setValue] = useState(() =>
    type === 'name' && props.value ? proposedName(String(props.value)) : (props.value ?? ''),
  )
  const [isPassing, setPassing] = useState(String(props.value ?? '') !== '')
  const [error, setError] = useState('')
  const field = useRef<InputHandle>(null)
  const lastConfirm = useRef(-REPEAT)

  // What is proposed gives way to the first letter typed.
  useEffect(() => {
    field.current?.focus()
    field.current?.selectAll()
  }, [])

  function passes(text: string) {
    const check = checkValue(text, type, GLOBAL.language)
    setPassing(check.result)
    setError(check.error ?? '')
    return check.result
  }
  function change(text: string) {
    setValue(text)
    passes(text)
  }
  function confirm() {
    const now = performance.now()
    // The first value may come from a file, a chat or a server, so it is checked here as well.
    if (now - lastConfirm.current < REPEAT || !passes(String(value))) return
    lastConfirm.current = now
    field.current?.blur()
    props.confirm(type === 'name' ? withoutBlanks(String(value)) : value)
  }

  const button = (
    <TextBtn btnText={btnTitle || words().Prompt.CONFIRM} btnClick={confirm} isReady={isPassing} />
  )
  return (
    <Container
      style={styles.page}
      headerProps={{
        title: headerTitle,
        headerRight: button,
        backAction: backcb && (() => backcb()),
      }}
    >
      <View style={[styles.body, { paddingTop: scaleSize(45) }]}>
        {Boolean(props.hint) && (
          <Text numberOfLines={4} style={[styles.hint, { fontSize: size.fontSize.fontSizeMd }]}>
            {props.hint}
          </Text>
        )}
        <Input
          ref={field}
          value={String(value)}
          placeholder={placeholder}
          keyboardType={type === 'number' ? numberKeyboard : 'default'}
          showClear
          accessibilityLabel={headerTitle || placeholder}
          onChangeText={change}
          onClear={() => change('')}
          onSubmitEditing={confirm}
          submitBehavior="submit"
        />
        {!isPassing && error !== '' && (
          <Text role="alert" style={[styles.error, { fontSize: size.fontSize.fontSizeSm }]}>
            {error}
          </Text>
        )}
        {props.children}
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  page: { backgroundColor: isDark ? look.surface : (color.separateColorGray ?? '#EEEEEE') },
  body: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingHorizontal: 16 },
  hint: { paddingBottom: 14, paddingHorizontal: 4, color: look.quiet, textAlign: 'left' },
  error: { paddingTop: 8, paddingHorizontal: 4, color: look.alarm, textAlign: 'left' },
})
