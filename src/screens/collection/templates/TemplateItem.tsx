/*
 * Draws one form row and picks its control from the type of the value and from `rightType`: a
 * counter, a switch, a text field or a plain line to press. The typed text is the row's own state
 * and is replaced when the parent passes another value. Each keystroke goes through `type`, which
 * may correct it, while the range is applied only on submitting or leaving the field.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  type KeyboardTypeOptions,
  type ReturnKeyTypeOptions,
  StyleSheet,
  Switch,
  Text,
  TextInput,
  View,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { NumberCounter } from '@/components'
import { markText } from '@/components/Input/markText'
import { isForNumbers, textAfter } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import type { NumberCounterProps } from '@/components/Row/NumberCounter'
import { useInSight } from '@/components/useInSight'
import { CheckStatus } from '@/constants'
import { color, size } from '@/styles'
import { withinRange } from './numberRange'

export interface TemplateItemHandle {
  /**
   * The text as typed, before any range is applied.
   */
  getInputText(): string
  blur(): void
}

export interface TemplateItemProps {
  ref?: Ref<TemplateItemHandle>
  title: string
  /** True or false shows a switch. */
  value?: string | number | boolean
  /** Any other than the two named is a value that opens something. */
  rightType?: 'input' | 'number_counter' | 'text'
  keyboardType?: KeyboardTypeOptions
  returnKeyType?: ReturnKeyTypeOptions
  /** Also checks what goes to `onChangeText`. */
  autoCheckNumber?: boolean
  /** Such as "[0, 100)". */
  numberRange?: string
  /**
   * Stops a switch from being turned, and shows a text field as a plain line that can't be
   * pressed. A counter doesn't heed it.
   */
  disable?: boolean
  /** A field whose box isn't ticked can't be edited. */
  radioStatus?: CheckStatus
  /**
   * Spread last, so these win over the value, label and handler that the row sets for its counter.
   */
  rightProps?: Partial<NumberCounterProps>
  onPress?(): void
  /**
   * For switches and counters; text fields report through `onChangeText`.
   */
  onChange?(value: boolean | number | string): void
  onChangeText?(text: string): void
  onSubmitEditing?(value: string): void
  onBlur?(value: string): void
  isLast?: boolean
}

/**
 * A row without any `radioStatus` isn't locked, as undefined is not among these.
 */
const lockedBy: readonly unknown[] = [
  CheckStatus.UN_CHECK,
  CheckStatus.UN_CHECK_DISABLE,
  CheckStatus.CHECKED_DISABLE,
]

/** One line of a form: a title, and at its right what belongs to it. */
export function TemplateItem(props: TemplateItemProps) {
  const { title, value = '', rightType = 'input', keyboardType = 'default', numberRange = '' } = props
  const field = useRef<TextInput>(null)
  const [given, setGiven] = useState(value)
  // The value at mounting. Unlike `text` it doesn't follow later values; `withinRange` receives it
  // beside the typed text.
  const [initial] = useState(String(value))
  const [text, setText] = useState(String(value))
  // Setting state while rendering makes React start over before anything is shown, so the old text
  // never flashes up. Comparing with `given` and not with `text` keeps what the user types from
  // being reset at each render.
  if (value !== given) {
    setGiven(value)
    setText(String(value))
  }
  useInSight(field, true)
  // Has no dependency list and is made anew at each render; otherwise `getInputText` would keep
  // returning an old text.
  useImperativeHandle(props.ref, () => ({ getInputText: () => text, blur: () => field.current?.blur() }))

  // Only the callbacks get this result, the field itself keeps the typed text. Without a range and
  // with a keyboard for letters, the text passes unchanged.
  const ranged = () => {
    return numberRange || isForNumbers(keyboardType) ? withinRange(text, numberRange, initial) : text
  }
  // The text is checked unless a parent listens to it without asking for `autoCheckNumber`. If the
  // check leaves the text as it was, the parent isn't called and the field goes on showing the old
  // text.
  function type(typed: string) {
    const isChecked = !props.onChangeText || props.autoCheckNumber
    const next = isChecked ? textAfter(text, typed, keyboardType) : typed
    if (next === text) return
    setText(next)
    props.onChangeText?.(next)
  }
  // Never below 16, however small the chosen font size is.
  const letters = { fontSize: Math.max(16, size.fontSize.fontSizeMd) }

  // The order decides: a counter comes before the type of the value, and a boolean gives a switch
  // even with the default `rightType` of "input". Undefined means that there is no control, and
  // the row becomes one to press.
  function right() {
    if (rightType === 'number_counter')
      return (
        <NumberCounter
          value={String(value)}
          aria-label={title}
          getValue={(next) => props.onChange?.(next)}
          {...props.rightProps}
        />
      )
    if (typeof value === 'boolean')
      return (
        <Switch
          aria-label={title}
          value={value}
          disabled={props.disable}
          onValueChange={(next) => props.onChange?.(next)}
          trackColor={{ false: color.bgG, true: color.switch }}
          thumbColor={color.white}
        />
      )
    if (rightType === 'input' && !props.disable && !lockedBy.includes(props.radioStatus))
      return (
        <TextInput
          ref={field}
          value={text}
          aria-label={title}
          keyboardType={keyboardType}
          returnKeyType={props.returnKeyType ?? 'done'}
          onFocus={isForNumbers(keyboardType) ? markText : undefined}
          onChangeText={type}
          onSubmitEditing={() => props.onSubmitEditing?.(ranged())}
          onBlur={() => props.onBlur?.(ranged())}
          style={[styles.field, letters]}
        />
      )
    return undefined
  }
  const name = (
    <Text numberOfLines={2} style={[styles.title, letters]}>
      {title}
    </Text>
  )
  const control = right()
  const row = [styles.row, props.isLast && styles.last]
  if (control) {
    const line = (
      <ListRow style={row}>
        {name}
        {control}
      </ListRow>
    )
    // A tap anywhere on the line turns its switch or leads into its field. A counter has buttons of its own.
    return rightType === 'number_counter' ? line : <label style={{ display: 'contents' }}>{line}</label>
  }
  // Reached by "text" rows and by fields that are locked or disabled. Only the former get the
  // arrow, since a locked field leads nowhere.
  return (
    <ListRow
      aria-label={title}
      aria-description={String(value)}
      disabled={props.disable}
      onPress={props.onPress}
      style={row}
    >
      {name}
      <View style={styles.value}>
        <Text numberOfLines={2} style={[styles.text, letters]}>
          {String(value)}
        </Text>
        {rightType !== 'input' && <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />}
      </View>
    </ListRow>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: 64 },
  last: { borderBottomWidth: 0 },
  title: { flex: 2, color: look.ink, textAlign: 'left' },
  field: {
    ...fieldLook,
    flex: 3,
    minWidth: 0,
    height: 48,
    paddingHorizontal: 12,
    backgroundColor: look.surface,
  },
  value: {
    flex: 3,
    minHeight: 56,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  text: { flexShrink: 1, color: look.quiet, textAlign: 'right' },
  arrow: { width: 22, height: 22 },
})
