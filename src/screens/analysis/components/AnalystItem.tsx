import { useState } from 'react'
import { Image, Pressable, StyleSheet, TextInput, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { NumberCounter } from '@/components'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { textAfter } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import type { NumberCounterProps } from '@/components/Row/NumberCounter'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { CheckStatus } from '@/constants'
import { letters } from '@/platform/letters'
import { checkedNumber } from './checkedNumber'

interface AnalystItemProps {
  title: string
  /** A flag makes a switch. */
  value?: string | number | boolean
  /** "input": a number to type; "number_counter": one to step as well. */
  rightType?: 'text' | 'input' | 'number_counter'
  /** Where a typed number has to lie, as `checkedNumber` takes it. */
  numberRange?: string
  /** Puts a radio button before the row. A number beside it can be typed only while it is chosen. */
  radioStatus?: CheckStatus
  /** Of the counter. */
  rightProps?: Pick<NumberCounterProps, 'type' | 'minValue' | 'maxValue' | 'commonDifference'>
  onPress?: () => void
  onRadioPress?: () => void
  /** Gets each text that is typed, and at the end of the editing what became of it. */
  onChange?: (value: never) => void
}

/** A line of an analysis form. The form holds its value. */
export function AnalystItem({ radioStatus, onRadioPress, ...props }: AnalystItemProps) {
  if (radioStatus === undefined) return <Line {...props} />
  const isChosen = radioStatus === CheckStatus.CHECKED || radioStatus === CheckStatus.CHECKED_DISABLE
  const isFree = radioStatus === CheckStatus.CHECKED || radioStatus === CheckStatus.UN_CHECK
  const icons = getPublicAssets().common
  const icon = isChosen
    ? icons[isFree ? 'icon_radio_selected' : 'icon_radio_selected_disable']
    : icons[isFree ? 'icon_radio_unselected' : 'icon_radio_unselected_disable']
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
      <View style={styles.rest}>
        <Line {...props} rightType={isChosen ? props.rightType : 'text'} />
      </View>
    </View>
  )
}

function Line({ title, value = '', rightType, onPress, ...props }: AnalystItemProps) {
  const change = props.onChange as ((value: unknown) => void) | undefined
  if (typeof value === 'boolean')
    return <SwitchRow title={title} value={value} onChange={(next) => change?.(next)} />
  if (rightType === 'number_counter') {
    const counter = <NumberCounter {...props.rightProps} aria-label={title} value={value} getValue={change} />
    return <SettingRow title={title} right={counter} />
  }
  if (rightType === 'input') {
    const field = (
      <NumberField title={title} value={String(value)} range={props.numberRange} onChange={change} />
    )
    return <SettingRow title={title} right={field} />
  }
  return <SettingRow title={title} value={String(value)} withArrow={Boolean(onPress)} onPress={onPress} />
}

interface NumberFieldProps {
  title: string
  value: string
  range?: string
  onChange?: (text: string) => void
}

function NumberField({ title, value, range, onChange }: NumberFieldProps) {
  const [first] = useState(value)
  return (
    <TextInput
      value={value}
      aria-label={title}
      keyboardType={numberKeyboard}
      returnKeyType="done"
      onFocus={markText}
      onChangeText={(text) => onChange?.(textAfter(value, text, numberKeyboard))}
      onBlur={() => onChange?.(checkedNumber(value, range, first))}
      style={styles.field}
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
