/*
 * A text field that holds a draft while the user types and reports it on blur, if it differs from
 * the given value.
 */
import { useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { typedNumber } from '@/components/Input/typedNumber'
import { fieldLook } from '@/components/look'
import { size } from '@/styles'

interface Props {
  'aria-label': string
  value: string
  onEnter(text: string): void
}

/** A number that is taken once the user has typed another one and goes on. */
export function TypedField({ value, onEnter, ...props }: Props) {
  // Undefined means no draft: the field then shows value, also when that changes from outside.
  const [typed, setTyped] = useState<string>()
  function end() {
    if (typed !== undefined && typed !== value) onEnter(typed)
    // The draft goes even if the caller refuses it, so the field falls back to the value in force.
    setTyped(undefined)
  }
  return (
    <TextInput
      {...props}
      value={typed ?? value}
      keyboardType={numberKeyboard}
      returnKeyType="done"
      onFocus={markText}
      onChangeText={(text) => setTyped(typedNumber(text))}
      onBlur={end}
      style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
    />
  )
}

const styles = StyleSheet.create({
  field: { ...fieldLook, width: 92, height: 44, textAlign: 'center' },
})
