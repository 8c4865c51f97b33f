/*
 * Draws a radio with an icon and a title and, with hasInput, a text field beside them that takes
 * typing only while the radio is chosen. The choice is held here and follows the selected prop
 * when that changes, so the radio works alone as well as in a group. A tap on the title or on the
 * closed field runs the same press, which chooses the radio, arranges for the field to take the
 * focus and tells the owner. The reports to the owner are copies of one record built on each
 * render.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { size } from '@/styles'
import { markText } from '../Input/markText'
import { textAfter } from '../Input/typedNumber'
import { fieldLook, isDark, look } from '../look'

export type RadioValue = string | number | boolean

export interface RadioRecord {
  title?: string
  value?: RadioValue
  /** Of the field that the radio carries. */
  inputValue: string
  selected: boolean
  index?: number
}

/**
 * Lets an owner change the choice through a ref. Unlike a tap it doesn't call onPress.
 */
export interface RadioHandle {
  /** Toggles without a flag. */
  select(selected?: boolean): void
}

export interface RadioProps
  extends Pick<TextInputProps, 'keyboardType' | 'placeholder' | 'returnKeyType' | 'returnKeyLabel'> {
  ref?: Ref<RadioHandle>
  title?: string
  value?: RadioValue
  index?: number
  selected?: boolean
  selectable?: boolean
  hasInput?: boolean
  /** The first text of the field. */
  inputValue?: string
  onPress?: (radio: RadioRecord) => void
  /** `value` holds the new text, `inputValue` the one before. */
  onChangeText?: (radio: RadioRecord) => void
  onSubmitEditing?: (radio: RadioRecord) => void
  onFocus?: (radio: RadioRecord) => void
  onBlur?: (radio: RadioRecord) => void
  style?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
  inputStyle?: StyleProp<TextStyle>
}

/**
 * Dark mode matters only for a radio that is selectable and not chosen; the other three states use
 * one icon for both looks.
 */
function iconFor(selected: boolean, selectable: boolean) {
  const icons = getPublicAssets().common
  if (selectable && selected) return icons.icon_single_check
  if (selectable) return isDark ? icons.icon_highlight_none : icons.icon_none
  return selected ? icons.icon_disable_single_check : icons.icon_disable_none
}

/** One of several choices, alone with a text field of its own. */
export function Radio(props: RadioProps) {
  const { title, value, index, selected = false, selectable = true, hasInput = false } = props
  const [isSelected, setSelected] = useState(selected)
  // The inputValue prop is read on the first render only; later changes of it don't reach the
  // field.
  const [text, setText] = useState(props.inputValue ?? '')
  const field = useRef<TextInput>(null)
  // Remembers from select to the effect after the next render that the field should take the
  // focus. A ref does, as nothing drawn depends on it.
  const focusesNext = useRef(false)
  // Runs when the prop changes, not on each render, so a radio that was tapped stays chosen even
  // if its owner never passes selected. In a group this is what clears the radio chosen before.
  useEffect(() => setSelected(selected), [selected])
  // Only a field that has been drawn as one to type in takes the keyboard.
  useEffect(() => {
    // A choice that came through the selected prop leaves the flag false, so it doesn't pull the
    // focus into the field.
    if (isSelected && focusesNext.current) field.current?.focus()
    focusesNext.current = false
  }, [isSelected])

  const record: RadioRecord = { title, value, inputValue: text, selected: isSelected, index }
  function select(next = !isSelected) {
    focusesNext.current = next && hasInput
    setSelected(next)
  }
  useImperativeHandle(props.ref, () => ({ select }))
  // A chosen radio ignores further taps, so a tap can't clear it. The record still says selected:
  // false at this point, because the new state appears only with the next render; hence the
  // overriding true in the report.
  function press() {
    if (isSelected) return
    select(true)
    props.onPress?.({ ...record, selected: true })
  }
  // The report's value is the field's text here, not the value of the radio, so an owner has to
  // tell radios apart by index or title.
  function change(typed: string) {
    const taken = textAfter(text, typed, props.keyboardType)
    props.onChangeText?.({ ...record, value: taken })
    setText(taken)
  }

  // While the field can't be typed in, its pointerEvents are "none". The tap then reaches the
  // Pressable around it, which chooses the radio, and the effect above moves the focus into the
  // field.
  const canType = selectable && isSelected
  const fontSize = Math.max(16, size.fontSize.fontSizeLg)
  return (
    <View style={[styles.row, props.style]}>
      <Pressable
        role="radio"
        aria-checked={isSelected}
        aria-label={title}
        disabled={!selectable}
        onPress={press}
        style={({ pressed }) => [styles.choice, !hasInput && styles.wide, pressed && styles.held]}
      >
        <Image source={iconFor(isSelected, selectable)} style={styles.icon} />
        {Boolean(title) && (
          <Text numberOfLines={2} style={[styles.title, { fontSize }, props.titleStyle]}>
            {title}
          </Text>
        )}
      </Pressable>
      {hasInput && (
        <Pressable
          role="none"
          tabIndex={-1}
          // Not "disabled" while it is chosen: that would be said of the field, too.
          onPress={selectable ? press : undefined}
          style={styles.place}
        >
          <TextInput
            ref={field}
            value={text}
            editable={canType}
            aria-label={props.placeholder || title}
            placeholder={props.placeholder}
            placeholderTextColor={look.hint}
            keyboardType={props.keyboardType}
            returnKeyType={props.returnKeyType ?? 'done'}
            returnKeyLabel={props.returnKeyLabel ?? '完成'}
            onChangeText={change}
            onSubmitEditing={() => props.onSubmitEditing?.(record)}
            onFocus={(event) => {
              markText(event)
              props.onFocus?.(record)
            }}
            onBlur={() => props.onBlur?.(record)}
            style={[
              styles.field,
              { fontSize, pointerEvents: canType ? 'auto' : 'none' },
              selectable && !isSelected && styles.away,
              props.inputStyle,
            ]}
          />
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flex: 1, minHeight: 46, gap: 8, flexDirection: 'row', alignItems: 'center' },
  choice: { minHeight: 44, gap: 8, flexDirection: 'row', alignItems: 'center' },
  wide: { flex: 1 },
  held: { opacity: 0.6 },
  icon: { width: 28, height: 28 },
  title: { flexShrink: 1, color: look.ink, textAlign: 'left' },
  place: { flex: 1, minWidth: 60 },
  field: {
    ...fieldLook,
    width: '100%',
    minHeight: 46,
    paddingHorizontal: 8,
    backgroundColor: look.surface,
    textAlign: 'center',
  },
  away: { color: look.hint },
})
