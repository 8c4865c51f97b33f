/*
 * Shows a number between a minus and a plus button and, as "input", lets it be typed. The number
 * itself lives in useStepper; this component adds only the text being typed, which may differ from
 * the number it counts as. The typed text is shown as long as its number equals the stepper's, and
 * is dropped on blur.
 */
import { useState } from 'react'
import {
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { size } from '@/styles'
import { isNumberText } from '../Input/isNumberText'
import { markText } from '../Input/markText'
import { numberKeyboard } from '../Input/numberKeyboard'
import { isNumberSoFar, typedNumber } from '../Input/typedNumber'
import { fieldLook, look } from '../look'
import { StepButton } from './StepButton'
import { type TypedNumber, withinLimits } from './stepping'
import { type StepperProps, useStepper } from './useStepper'

export interface NumberCounterProps extends Omit<StepperProps, 'getValue'> {
  /** "input": the number can also be typed. The field shows what the owner passes back. */
  type?: 'default' | 'input'
  unit?: string
  /** Typing reports texts, the empty one too. */
  getValue?: (value: number | string) => void
  valueStyle?: StyleProp<TextStyle>
  containerStyle?: StyleProp<ViewStyle>
  /** What is counted. */
  'aria-label'?: string
}

/** A number to step and, as "input", to type. */
export function NumberCounter({ type = 'default', unit = '', getValue, ...props }: NumberCounterProps) {
  const { shown, setShown, may, press } = useStepper({ ...props, getValue })
  /** The owner's number alone says nothing of "1." or "-", which nobody could type on from. */
  const [typed, setTyped] = useState<TypedNumber>()
  // An owner that passes back the empty text empties the number, too. This sets state while
  // rendering, so the check of shown is what ends the repeated renders.
  if (type === 'input' && props.value === '' && shown !== '') setShown('')
  // With a minimum of 10, a typed "2" is kept as text "2" and taken 10. While shown is 10 the
  // field still reads "2", so that "25" can follow; a step to 11 makes them differ and the field
  // reads 11.
  const text = typed && isSame(typed.taken, shown) ? typed.text : String(shown)

  function typeNumber(entered: string) {
    const next = typedNumber(entered)
    if (next === text || (next !== '' && next.trim() === '') || !isNumberSoFar(next)) return
    // An unfinished text is only kept for the field and not reported. It's tied to the number now
    // shown, or the next render would replace it.
    if (!isNumberText(next)) return setTyped({ text: next, taken: shown })
    const entry = withinLimits(next, props)
    setTyped(entry)
    getValue?.(entry.taken)
  }
  const letters = { fontSize: Math.max(16, size.fontSize.fontSizeMd) }

  return (
    <View style={[styles.row, props.containerStyle]}>
      <StepButton direction={-1} isAble={may(-1)} disabled={props.disable} onPress={() => press(-1)} />
      {type === 'input' ? (
        <TextInput
          value={text}
          editable={!props.disable}
          keyboardType={numberKeyboard}
          aria-label={props['aria-label'] ?? unit}
          onChangeText={typeNumber}
          onFocus={markText}
          onBlur={() => setTyped(undefined)}
          style={[styles.value, styles.field, letters, props.valueStyle]}
        />
      ) : (
        <Text role="status" numberOfLines={1} style={[styles.value, letters, props.valueStyle]}>
          {`${shown} ${unit}`}
        </Text>
      )}
      <StepButton direction={1} isAble={may(1)} disabled={props.disable} onPress={() => press(1)} />
    </View>
  )
}

/**
 * Number('') is 0, so the empty text is compared as it is and never equals 0. Otherwise "1.0" and
 * 1 count as the same.
 */
const isSame = (one: number | string, other: number | string) =>
  one === '' || other === '' ? one === other : Number(one) === Number(other)

const styles = StyleSheet.create({
  row: { maxWidth: 240, flexDirection: 'row', alignItems: 'center' },
  value: { minWidth: 72, flexShrink: 1, flexGrow: 1, color: look.ink, textAlign: 'center' },
  field: { ...fieldLook, width: 72, height: 48 },
})
