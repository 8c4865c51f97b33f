import { useEffect, useRef, useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { isNumberText } from '@/components/Input/isNumberText'
import { markText } from '@/components/Input/markText'
import { isForNumbers, textAfter } from '@/components/Input/typedNumber'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'
import type { TableCell } from '../attributePages'
import { AttributeValueUtils } from './AttributeValueUtils'
import { cellText } from './cellText'

export interface AttributeTableCellProps {
  cell: TableCell
  label: string
  /** The new value, brought to the field's type; not called when nothing has changed. */
  changeEnd(value: TableCell['value']): void
  /** `withKey`: a key ended the edit, so the keyboard stays in the table. */
  onClose(withKey: boolean): void
}

/** The field in which a cell is edited. Whatever ends it keeps what was typed, but for the Escape key. */
export function AttributeTableCell({ cell, label, changeEnd, onClose }: AttributeTableCellProps) {
  const { type, defaultValue } = cell.fieldInfo
  const before = cellText(cell)
  const keyboardType = AttributeValueUtils.getKeyboardType(type)
  const isNumeric = isForNumbers(keyboardType)
  const [text, setText] = useState(before)
  const isOpen = useRef(true)

  function end(withKey: boolean, keeps = true) {
    if (!isOpen.current) return
    isOpen.current = false
    // A lone minus is the beginning of a number that never came.
    const isBegun = isNumeric && !isNumberText(text)
    const value = AttributeValueUtils.getValueWithDefault(text, defaultValue as TableCell['value'], type)
    if (keeps && !isBegun && text !== before && value !== cell.value) changeEnd(value)
    onClose(withKey)
  }
  const latest = useRef(end)
  latest.current = end
  // The row may scroll away and the page may close under the typing finger.
  useEffect(() => () => latest.current(false), [])

  return (
    <TextInput
      autoFocus
      value={text}
      aria-label={label}
      keyboardType={keyboardType}
      keyboardAppearance="dark"
      returnKeyType="done"
      returnKeyLabel="完成"
      onFocus={isNumeric ? markText : undefined}
      onChangeText={(typed) => setText(textAfter(text, typed, keyboardType))}
      onSubmitEditing={() => end(true)}
      onBlur={() => end(false)}
      onKeyPress={(event) => {
        if (event.nativeEvent.key !== 'Escape') return
        event.preventDefault()
        end(true, false)
      }}
      style={styles.field}
    />
  )
}

const styles = StyleSheet.create({
  field: {
    width: '100%',
    height: '100%',
    paddingHorizontal: 8,
    // Smaller letters make a phone zoom in.
    fontSize: letters(16),
    color: look.ink,
    backgroundColor: look.surface,
    outlineStyle: 'solid',
    outlineWidth: 2,
    outlineOffset: -2,
    outlineColor: '#2F6FDE',
  },
})
