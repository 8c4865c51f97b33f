import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { NumberCounter } from '@/components'
import { markText } from '@/components/Input/markText'
import { isForNumbers, textAfter } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import type { NumberCounterProps } from '@/components/Row/NumberCounter'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { CheckStatus } from '@/constants'
import { letters } from '@/platform/letters'
import { checkedNumber } from './checkedNumber'

export interface AnalystItemHandle {
  /** Ends typing, so that what stands there is checked and reported. */
  _blur(): void
  /** What stands in the field; nothing of other rows. */
  getInputText(): string | undefined
}

export interface AnalystItemProps
  extends Pick<TextInputProps, 'keyboardType' | 'returnKeyLabel' | 'returnKeyType'> {
  ref?: Ref<AnalystItemHandle>
  title: string
  /** A flag makes a switch. */
  value?: string | number | boolean
  /** "input": something to type; "number_counter": a number to step as well. */
  rightType?: 'text' | 'input' | 'number_counter'
  /** Where a typed number has to lie, as `checkedNumber` takes it. */
  numberRange?: string
  /** Puts a radio button before the row. A text beside it can be typed only while it is chosen. */
  radioStatus?: CheckStatus
  /** The row can't be changed. */
  disable?: boolean
  /** The same for a switch, with the reason for whoever taps it. */
  whyNot?: string
  /** Of the counter. */
  rightProps?: Pick<NumberCounterProps, 'type' | 'minValue' | 'maxValue' | 'commonDifference'>
  onPress?: () => void
  onRadioPress?: () => void
  /** Of a switch or a counter. */
  onChange?: (value: never) => void
  /** Gets each text that is typed, and gives it back as `value`. Without it the row keeps what is typed. */
  onChangeText?: (text: string) => void
  /** Only a number, or the beginning of one, reaches `onChangeText` from a keyboard for numbers. */
  autoCheckNumber?: boolean
  /** Both get what became of the text. */
  onSubmitEditing?: (text: string) => void
  onBlur?: (text: string) => void
  style?: StyleProp<ViewStyle>
  /** Of the field or counter. */
  rightStyle?: StyleProp<ViewStyle>
  inputStyle?: StyleProp<TextStyle>
}

/** A line of an analysis form. */
export function AnalystItem({ ref, radioStatus, onRadioPress, ...props }: AnalystItemProps) {
  const { value = '', rightType, disable, onChangeText } = props
  const field = useRef<TextInput>(null)
  const [kept, setKept] = useState({ value, text: String(value) })
  if (!Object.is(kept.value, value)) setKept({ value, text: String(value) })
  const text = onChangeText ? String(value) : kept.text
  const [first] = useState(text)
  useImperativeHandle(ref, () => ({
    _blur: () => field.current?.blur(),
    getInputText: () => (rightType === 'input' ? text : undefined),
  }))

  const isChosen = radioStatus === CheckStatus.CHECKED || radioStatus === CheckStatus.CHECKED_DISABLE
  const isFree = radioStatus === CheckStatus.CHECKED || radioStatus === CheckStatus.UN_CHECK
  const isField = rightType === 'input' && !disable && (radioStatus === undefined || isChosen)
  const line = isField ? (
    <SettingRow
      title={props.title}
      style={props.style}
      right={
        <View style={props.rightStyle}>
          <Field
            {...props}
            ref={field}
            text={text}
            first={first}
            onChangeText={onChangeText ?? ((next) => setKept({ value, text: next }))}
            autoCheckNumber={props.autoCheckNumber || !onChangeText}
          />
        </View>
      }
    />
  ) : (
    <Line {...props} value={rightType === 'input' ? text : value} />
  )
  if (radioStatus === undefined) return line

  const icons = getPublicAssets().common
  const icon = isChosen
    ? icons[isFree && !disable ? 'icon_radio_selected' : 'icon_radio_selected_disable']
    : icons[isFree && !disable ? 'icon_radio_unselected' : 'icon_radio_unselected_disable']
  return (
    <View style={styles.row}>
      <Pressable
        role="radio"
        aria-checked={isChosen}
        aria-label={props.title}
        disabled={!isFree}
        onPress={onRadioPress}
        style={({ pressed }) => [styles.radio, pressed && styles.held]}
      >
        <Image source={icon} style={styles.mark} />
      </Pressable>
      <View style={styles.rest}>{line}</View>
    </View>
  )
}

function Line({ title, value, rightType, onPress, style, ...props }: AnalystItemProps) {
  const change = props.onChange as ((value: unknown) => void) | undefined
  if (typeof value === 'boolean' && rightType !== 'number_counter')
    return (
      <SwitchRow
        title={title}
        value={value}
        disabled={props.disable}
        whyNot={props.whyNot}
        onChange={(next) => change?.(next)}
        style={style}
      />
    )
  if (rightType === 'number_counter') {
    const counter = (
      <NumberCounter
        {...props.rightProps}
        aria-label={title}
        value={value as number | string}
        getValue={change}
        containerStyle={props.rightStyle}
      />
    )
    return <SettingRow title={title} right={counter} style={style} />
  }
  const withArrow = Boolean(onPress) && rightType !== 'input'
  return (
    <SettingRow title={title} value={String(value)} withArrow={withArrow} onPress={onPress} style={style} />
  )
}

interface FieldProps extends Omit<AnalystItemProps, 'ref'> {
  ref: Ref<TextInput>
  text: string
  /** What the row began with. */
  first: string
}

function Field({
  text,
  first,
  keyboardType = 'default',
  numberRange = '',
  onChangeText,
  ...props
}: FieldProps) {
  const isChecked = numberRange !== '' || isForNumbers(keyboardType)
  const result = () => (isChecked ? checkedNumber(text, numberRange, first) : text)
  return (
    <TextInput
      ref={props.ref}
      value={text}
      aria-label={props.title}
      keyboardType={keyboardType}
      returnKeyLabel={props.returnKeyLabel}
      returnKeyType={props.returnKeyType ?? 'done'}
      onFocus={markText}
      onChangeText={(typed) =>
        onChangeText?.(props.autoCheckNumber ? textAfter(text, typed, keyboardType) : typed)
      }
      onSubmitEditing={() => props.onSubmitEditing?.(result())}
      onBlur={() => props.onBlur?.(result())}
      style={[styles.field, props.inputStyle]}
    />
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'stretch' },
  rest: { flex: 1 },
  radio: {
    width: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  held: { backgroundColor: look.held },
  mark: { width: 26, height: 26 },
  field: {
    ...fieldLook,
    width: 130,
    height: 44,
    paddingHorizontal: 10,
    fontSize: letters(16),
    textAlign: 'right',
  },
})
